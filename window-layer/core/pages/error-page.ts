import type { LoadFailure } from '../../port'

/** What stands in for a page that failed to load, when the application shows nothing of its own. */
export const errorPage = ({ code, description }: LoadFailure) => `<!doctype html>
<meta charset="utf-8">
<meta name="color-scheme" content="light dark">
<body style="display:grid;place-content:center;height:100vh;margin:0;font:14px system-ui,sans-serif;text-align:center">
  <p style="margin:0;font-size:17px;font-weight:600">This page could not be loaded.</p>
  <p style="opacity:.65">${description} (${code})</p>
</body>`
