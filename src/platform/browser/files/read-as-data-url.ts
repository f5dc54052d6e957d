/** "data:image/png;base64,…". The browser encodes outside of the page's thread, unlike a loop over the bytes. */
export function readAsDataUrl(data: Blob): Promise<string> {
    return new Promise((resolve, reject) => {
        const reader = new FileReader();
        reader.onload = () => resolve(reader.result as string);
        reader.onerror = () => reject(reader.error);
        reader.readAsDataURL(data);
    });
}
