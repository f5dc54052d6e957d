// Files that the bundler takes in beside code.
declare module '*.css';
declare module '*.svg' {
    const url: string;
    export default url;
}
