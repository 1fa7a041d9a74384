import { cn } from '@quendal/design-system/cn'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { afterRelease } from '@quendal/kit/after-release'
import { type MouseEvent, useCallback, useRef, useState } from 'react'
import { type CopyEngagement, useCopyEngagement } from './engagement'
import { HostCopyControls, hasCopyControls } from './host-controls'
import { CopyPlaceholder } from './placeholder'
import type { CopyControlsSettings } from './settings'

const SIZED = ['xs', 'sm', 'toolbar']

/** Continues on the real button what was begun on its placeholder, unless the keyboard has gone elsewhere. */
function handOver(engagement: CopyEngagement | undefined, placeholder: Element | null, trigger: HTMLElement) {
  const place = document.activeElement
  const isHere = place === null || place === document.body || placeholder?.contains(place)
  if (!isHere) return
  if (engagement === 'press' || placeholder?.contains(place)) trigger.focus()
  if (engagement === 'press') trigger.click()
}

/** A light button in the place of the page's copy controls, until somebody seems to want them. */
export function DeferredCopyButtons(settings: CopyControlsSettings) {
  const { size, className, triggerHidden = false, stopPropagation = true } = settings
  const host = useOrvekDataTableHost()
  const { engagement, handlers } = useCopyEngagement()
  const latest = useLatestRef(engagement)
  const placeholder = useRef<HTMLSpanElement>(null)
  const [hasTrigger, setHasTrigger] = useState(false)
  // The controls may still have to be loaded. The placeholder stays until their button is there, and so can be pressed.
  const live = useCallback(
    (element: HTMLSpanElement) => {
      const changes = new MutationObserver(lookForTrigger)
      let stopWaiting: (() => void) | undefined
      function lookForTrigger() {
        const trigger = element.querySelector<HTMLElement>('[data-brivel-trigger]')
        if (!trigger) return
        changes.disconnect()
        const take = () => {
          handOver(latest.current, placeholder.current, trigger)
          setHasTrigger(true)
        }
        // In the middle of a press, its click would reach neither button.
        if (placeholder.current?.matches(':active')) stopWaiting = afterRelease(take)
        else take()
      }
      changes.observe(element, { childList: true, subtree: true, attributeFilter: ['data-brivel-trigger'] })
      lookForTrigger()
      return () => {
        changes.disconnect()
        stopWaiting?.()
      }
    },
    [latest],
  )

  if (!hasCopyControls(host) || triggerHidden || host.defaultCopyPlacement === 'menu') {
    return <HostCopyControls {...settings} />
  }
  // Also of what opens here: React's events rise from menus to the row, wherever they are drawn.
  const keepFromRow = (event: MouseEvent) => stopPropagation && event.stopPropagation()
  return (
    <>
      {!hasTrigger && (
        // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the press of the button inside from the row.
        // biome-ignore lint/a11y/useKeyWithClickEvents: the same.
        <span
          ref={placeholder}
          className={cn('orvek-brivel', className)}
          data-brivel-size={size && SIZED.includes(size) ? size : undefined}
          onClick={keepFromRow}
        >
          <CopyPlaceholder settings={settings} handlers={handlers} />
        </span>
      )}
      {engagement && (
        // biome-ignore lint/a11y/noStaticElementInteractions: as above.
        // biome-ignore lint/a11y/useKeyWithClickEvents: as above.
        <span ref={live} data-orvek-copy-live="" className="contents" onClick={keepFromRow}>
          <HostCopyControls {...settings} />
        </span>
      )}
    </>
  )
}
