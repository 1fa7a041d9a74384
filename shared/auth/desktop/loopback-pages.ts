/** What the browser's tab is shown when a sign-in has ended. */
export interface LoopbackPages {
  readonly done: string
  readonly failed: string
}

/** The name is put in as it is, so it must hold no markup. */
export function loopbackPages(appName: string): LoopbackPages {
  return {
    done: page(`Signed in to ${appName}`, 'You can close this tab.'),
    failed: page('Sign-in didn’t finish', `Return to ${appName} to try again.`),
  }
}

function page(title: string, line: string): string {
  return `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<link rel="icon" href="data:,">
<title>${title}</title>
<style>
  :root { color-scheme: light dark; background: #ffffff; color: #18181b }
  @media (prefers-color-scheme: dark) { :root { background: #18181b; color: #fafafa } }
  body { display: grid; place-content: center; min-height: 100vh; margin: 0; padding: 0 24px; text-align: center;
    font: 15px/1.5 system-ui, sans-serif }
  h1 { margin: 0 0 4px; font-size: 20px; font-weight: 600 }
  p { margin: 0; opacity: 0.65 }
</style>
</head>
<body>
<h1>${title}</h1>
<p>${line}</p>
</body>
</html>
`
}
