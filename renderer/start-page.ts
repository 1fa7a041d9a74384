import { mergeClasses } from '@quendal/design-system/class-merger'
import { setClassMerger } from '@quendal/design-system/cn'
import { sendFingerPointers } from '@quendal/design-system/finger-pointers'
import { markAppBooted } from '@quendal/kit/chunk-loading'
import { newTabsOpenOutside } from '@quendal/kit/outbound'
import { watchPageUse } from '@quendal/kit/presses/page-use'
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { requiredElement } from './required-element'

/** From then on `title` attributes show as the application's own tips. Until then, or without it, as the system's. */
function loadTitleTooltips(): void {
  import('@quendal/design-system/title-tooltips').then(
    ({ acquireTitleTooltips }) => acquireTitleTooltips(),
    (error: unknown) => console.error('[shell] the title tooltips could not load', error),
  )
}

/** Draws a page of the shell. When this returns, its first picture is in the document. */
export function startPage(page: ReactNode): void {
  setClassMerger(mergeClasses)
  newTabsOpenOutside()
  watchPageUse()
  sendFingerPointers()
  const root = createRoot(requiredElement(document, '#root'))
  flushSync(() => root.render(page))
  markAppBooted()
  window.addEventListener('pointermove', loadTitleTooltips, { once: true })
}
