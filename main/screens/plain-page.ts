import { PAGE_FONT } from '../page-font'

const GROUND = ':root{color-scheme:light dark}body{height:100vh;margin:0;background:Canvas;color:CanvasText;'

const STAND_IN_STYLE = [
  `display:grid;place-content:center;text-align:center;font:14px/1.5 ${PAGE_FONT}}`,
  'h1{margin:0;font-size:17px;font-weight:600}p{margin:0;opacity:.65}',
].join('')

/** The address of a page of ours that needs no file. The style begins inside the rule for its body. */
export function plainPage(style: string, body: string): string {
  const page = `<!doctype html><html lang="en"><meta charset="utf-8"><style>${GROUND}${style}</style>${body}`
  return `data:text/html;charset=utf-8,${encodeURIComponent(page)}`
}

/** The same for one that takes the place of another page, where no bridge answers its buttons. */
export const standInPage = (body: string): string => plainPage(STAND_IN_STYLE, body)
