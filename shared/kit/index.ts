// What pages and the desktop process need whatever they do: formats, error sentences, notices, lazy parts, clipboard.
// Everybody may use it, one module at a time: `@quendal/kit/format`.
export {}
