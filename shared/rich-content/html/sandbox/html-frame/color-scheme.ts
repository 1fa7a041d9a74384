import { subscribeToTheme } from '@quendal/rich-content/blocks/app-bindings/theme'
import { type RefObject, useEffect, useState } from 'react'
import { type ColorScheme, FRAME_SCHEME } from './messages'

const SCOPE = 'data-color-scope'

const schemeIn = (value: string | null | undefined): ColorScheme | undefined =>
  value === 'light' || value === 'dark' ? value : undefined

/** Whether the page is light or dark where the element stands. */
export function readColorScheme(page: Document = document, element?: Element | null): ColorScheme {
  const scope = schemeIn(element?.closest(`[${SCOPE}]`)?.getAttribute(SCOPE))
  if (scope) return scope
  const root = page.documentElement as HTMLElement | null
  if (!root) return 'light'
  for (const scheme of ['dark', 'light'] as const) if (root.classList.contains(scheme)) return scheme
  const isDark = () => page.defaultView?.matchMedia?.('(prefers-color-scheme: dark)').matches
  return schemeIn(root.dataset.theme) ?? (isDark() ? 'dark' : 'light')
}

interface SchemeSync {
  readonly enabled: boolean
  /** Changes with the frame's element. */
  readonly frameKey: unknown
  /** Changes when the page in it has loaded, and can hear. */
  readonly loadedKey: unknown
}

/** Keeps a framed page in step with the scheme around its frame, and answers that scheme. */
export function useSyncedScheme(
  frameRef: RefObject<HTMLIFrameElement | null>,
  first: ColorScheme,
  { enabled, frameKey, loadedKey }: SchemeSync,
): ColorScheme {
  const [scheme, setScheme] = useState(first)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another frame has another place to watch.
  useEffect(() => {
    const frame = frameRef.current
    if (!enabled || !frame) return
    const read = () => setScheme(readColorScheme(document, frame))
    read()
    const stopPage = subscribeToTheme(read)
    const scope = frame.closest(`[${SCOPE}]`)
    const scopeChanges = new MutationObserver(read)
    if (scope) scopeChanges.observe(scope, { attributeFilter: [SCOPE] })
    return () => {
      stopPage()
      scopeChanges.disconnect()
    }
  }, [frameRef, enabled, frameKey])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another frame has to be told too.
  useEffect(() => {
    if (enabled) frameRef.current?.contentWindow?.postMessage({ type: FRAME_SCHEME, scheme }, '*')
  }, [frameRef, enabled, frameKey, loadedKey, scheme])

  return scheme
}
