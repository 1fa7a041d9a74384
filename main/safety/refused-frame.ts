import { escapeHtml } from '@quendal/kit/escape-html'
import { PAGE_FONT } from '../page-font'

/** What a refused frame shows. Its link asks for a new window, which the guard hands to the system browser. */
export function refusedFrameNotice(address: string): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<title></title>
<body style="margin:0;min-height:100vh;display:grid;place-items:center;background:#f5f5f5;color:#666;font:14px/1.5 ${PAGE_FONT}">
<div style="padding:12px;text-align:center">
<div>This part of the page is not part of this app.</div>
<a href="${escapeHtml(address)}" target="_blank" rel="noopener" style="color:inherit">Open it in your browser</a>
</div>
</body>
</html>`
}
