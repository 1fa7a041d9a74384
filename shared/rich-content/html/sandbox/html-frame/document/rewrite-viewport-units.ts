/**
 * Has viewport heights count in the reader's viewport. In a frame that is as tall as its content, 100vh would otherwise
 * grow with the frame. It also runs in framed pages, so it uses nothing but its argument.
 */
export function rewriteViewportUnits(css: string): string {
  // Comments, texts and addresses come first and are left alone. An open one lasts to the end of its line or of the text.
  const parts =
    /\/\*[\s\S]*?(?:\*\/|$)|"[^"\\\n]*(?:\\[\s\S][^"\\\n]*)*"?|'[^'\\\n]*(?:\\[\s\S][^'\\\n]*)*'?|\burl\(\s*(?![\s"'])[^)]*|(?<![\w.-])(-?(?:\d+(?:\.\d+)?|\.\d+))[dsl]?vh\b/gi
  return css.replace(parts, (part, amount?: string) =>
    amount === undefined ? part : `calc(${amount} * var(--orvek-reader-vh))`,
  )
}
