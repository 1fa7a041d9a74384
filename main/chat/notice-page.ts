export const SHARED_CHAT_LINE = 'The company can read this chat.'

const STYLE = [
  ':root{color-scheme:light dark}',
  'body{box-sizing:border-box;display:flex;align-items:center;height:100vh;margin:0;padding:0 12px;',
  'border-bottom:1px solid color-mix(in srgb,CanvasText 15%,Canvas);background:Canvas;color:CanvasText;',
  'font:13px system-ui,sans-serif;white-space:nowrap;overflow:hidden}',
].join('')

/** The address of the one-line page above a chat that others can read. */
export function noticePage(line: string): string {
  const text = line.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
  const page = `<!doctype html><meta charset="utf-8"><style>${STYLE}</style><body data-chat-shared-notice>${text}</body>`
  return `data:text/html;charset=utf-8,${encodeURIComponent(page)}`
}
