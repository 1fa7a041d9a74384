import { PAGE_FONT } from '../page-font'
import { plainPage, standInPage } from '../screens'

export const SHARED_CHAT_LINE = 'The company can read this chat.'

const NOTICE_STYLE = [
  'box-sizing:border-box;display:flex;align-items:center;padding:0 12px;',
  'border-bottom:1px solid color-mix(in srgb,CanvasText 15%,Canvas);',
  `font:13px ${PAGE_FONT};white-space:nowrap;overflow:hidden}`,
].join('')

/** The address of the one-line page above a chat that others can read. */
export function noticePage(line: string): string {
  const text = line.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
  return plainPage(NOTICE_STYLE, `<body data-chat-shared-notice><span role="status">${text}</span></body>`)
}

/** The address of the page that stands in for a chat without a network. */
export const OFFLINE_CHAT = standInPage(
  '<body data-chat-offline><h1>You’re offline</h1><p>Reopens when online.</p></body>',
)
