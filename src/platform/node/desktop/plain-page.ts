/** The address of a page that is in this address itself: it needs nothing of the application, and nobody has to answer. */
export const plainPage = (content: string): string => `data:text/html;charset=utf-8,${encodeURIComponent(`<!doctype html>
<html lang="en">
<meta name="color-scheme" content="light dark">
<title>Brivon</title>
<style>body { margin: 2rem; font: 1rem/1.5 system-ui, sans-serif; overflow-wrap: anywhere } p { white-space: pre-line } progress { width: 100% }</style>
${content}
</html>`)}`;
