import { PAGE_FONT } from '../page-font'

export const SHARED_CHAT_LINE = 'The company can read this chat.'

const GROUND = ':root{color-scheme:light dark}body{height:100vh;margin:0;background:Canvas;color:CanvasText;'

const NOTICE_STYLE = [
  GROUND,
  'box-sizing:border-box;display:flex;align-items:center;padding:0 12px;',
  'border-bottom:1px solid color-mix(in srgb,CanvasText 15%,Canvas);',
  `font:13px ${PAGE_FONT};white-space:nowrap;overflow:hidden}`,
].join('')

const OFFLINE_STYLE = [
  GROUND,
  `display:grid;place-content:center;text-align:center;font:14px/1.5 ${PAGE_FONT}}`,
  'h1{margin:0;font-size:17px;font-weight:600}p{margin:0;opacity:.65}',
].join('')

function plainPage(style: string, body: string): string {
  const page = `<!doctype html><html lang="en"><meta charset="utf-8"><style>${style}</style>${body}`
  return `data:text/html;charset=utf-8,${encodeURIComponent(page)}`
}

/** The address of the one-line page above a chat that others can read. */
export function noticePage(line: string): string {
  const text = line.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
  return plainPage(NOTICE_STYLE, `<body data-chat-shared-notice>${text}</body>`)
}

/** The address of the page that stands in for a chat without a network. */
export const OFFLINE_CHAT = plainPage(
  OFFLINE_STYLE,
  '<body data-chat-offline><h1>You’re offline</h1><p>Reopens when online.</p></body>',
)
