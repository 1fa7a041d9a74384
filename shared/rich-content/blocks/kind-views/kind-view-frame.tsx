import type { KindView } from '@quendal/content-ir/registry'
import { LazyBlockFailure } from '@quendal/rich-content/blocks/failures'
import { KindStandIn } from '@quendal/rich-content/blocks/kind-stand-in'
import { BLOCK_LOADING_SELECTOR } from '@quendal/rich-content/blocks/staged-reveal'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts'
import { useLayoutEffect, useMemo, useRef, useState } from 'react'
import { valueKeyOf } from './value-key'

/** What shows something without a text. */
const CONTENT_SELECTOR = 'img, svg, canvas, video, audio, iframe, input, button, textarea, select'

const isEmpty = (element: Element) => !element.textContent?.trim() && !element.querySelector(CONTENT_SELECTOR)

interface KindViewFrameProps {
  View: KindView
  kind: string
  value: unknown
}

/** Around the view of a kind: when that draws nothing of the value, a card says so in its place. */
export function KindViewFrame({ View, kind, value }: KindViewFrameProps) {
  const isUnified = useUnifiedBlocks()
  const frame = useRef<HTMLDivElement>(null)
  const key = useMemo(() => valueKeyOf(value), [value])
  const [emptyKey, setEmptyKey] = useState<string>()

  // After each drawing, since the view may need several until it shows something.
  useLayoutEffect(() => {
    const element = frame.current
    if (!element) return
    const isLoading = () => element.querySelector(isUnified ? BLOCK_LOADING_SELECTOR : '[aria-busy="true"]') !== null
    const look = () => void (isEmpty(element) && setEmptyKey(key))
    if (!isLoading()) {
      look()
      return
    }
    if (!isUnified || typeof MutationObserver === 'undefined') return
    const watch = new MutationObserver(() => {
      if (isLoading()) return
      watch.disconnect()
      look()
    })
    watch.observe(element, { childList: true, subtree: true, attributeFilter: ['aria-busy', 'data-block-loading'] })
    return () => watch.disconnect()
  })

  if (emptyKey !== key) {
    return (
      <div ref={frame} data-kind-view-frame={kind} className="contents">
        <View kind={kind} value={value} />
      </div>
    )
  }
  if (!isUnified) return <KindStandIn kind={kind} value={value} />
  return (
    <LazyBlockFailure
      reason="unreadable_value"
      blockType="kind"
      kind={kind}
      detail={`The ${kind} view could not read this value`}
      source={value}
    />
  )
}
