// Code shows a mail, or a list to print, in a frame. What somebody has written into a row of it would run there beside the
// person's sign-in.
import { addressWithScripts } from '@quendal/kit/own-scripts'
import * as React from 'react'

/** `window.print()`, the same with a semicolon, and `print()`: by these a page prints itself, or a button in it does. */
const PRINTS = [
  'sha256-MguIPR6qNR8D3B+eAlK+bIRTZe8t3wkOY4B/56Me9FU=',
  'sha256-/rCCQAYo5nH3kqWMvdaSato3ShxLfLrkODJIMZPKHSg=',
  'sha256-Ul1RMxNBbPGH9E+ofhdT7m0RVSwiCXU33cMrTtNPpo8=',
]
const POLICY = `script-src 'unsafe-hashes' ${PRINTS.map((hash) => `'${hash}'`).join(' ')}`

type Maker = Window & typeof globalThis

/** Nobody sees it, and code that looks for its own frames doesn't find it. */
function pageWithoutScripts(): Maker {
  const [place, frame] = [document.createElement('div'), document.createElement('iframe')]
  place.attachShadow({ mode: 'closed' }).append(frame)
  document.head.append(place)
  const page = frame.contentWindow as Maker
  const policy = page.document.createElement('meta')
  page.document.head.append(Object.assign(policy, { httpEquiv: 'Content-Security-Policy', content: POLICY }))
  return page
}

let maker: Maker | undefined

/** Other addresses of the same pages, at which their scripts run, by those that the code has. */
const addressesWithScripts = new Map<string, string>()

/**
 * Stands for `URL` where stored code makes addresses of files. Wherever a page is shown, it has the policy of the one in which
 * its address was made. Pictures, PDFs, workers and what is saved have none, and stay what they are.
 */
export const SAFE_URL = {
  createObjectURL(file: Blob | MediaSource): string {
    if (!('type' in file)) return URL.createObjectURL(file)
    maker ??= pageWithoutScripts()
    const address = maker.URL.createObjectURL(file)
    if (file.type.includes('html')) addressesWithScripts.set(address, addressWithScripts(file))
    return address
  },
  revokeObjectURL(address: string): void {
    URL.revokeObjectURL(address)
    URL.revokeObjectURL(addressesWithScripts.get(address) ?? '')
    addressesWithScripts.delete(address)
  },
}

/** For a frame with an origin of its own, which reaches nothing here, the page has the scripts that the code lets it run. */
export function addressInFrame(address: unknown, sandbox: unknown): unknown {
  const isApart = typeof sandbox === 'string' && !/allow-same-origin/i.test(sandbox)
  return (isApart && addressesWithScripts.get(String(address))) || address
}

/** Stands for `<iframe srcDoc={mail}>`. */
export function WrittenFrame({ srcDoc, ...props }: React.ComponentProps<'iframe'>) {
  const [src, setSrc] = React.useState('')
  React.useLayoutEffect(() => {
    // Without a modern document type the engine would lay the page out as pages were made long ago.
    const page = new Blob(['<!doctype html>', srcDoc ?? ''], { type: 'text/html; charset=utf-8' })
    const address = SAFE_URL.createObjectURL(page)
    setSrc(address)
    return () => SAFE_URL.revokeObjectURL(address)
  }, [srcDoc])
  return src && React.createElement('iframe', { ...props, key: src, src: addressInFrame(src, props.sandbox) as string })
}
