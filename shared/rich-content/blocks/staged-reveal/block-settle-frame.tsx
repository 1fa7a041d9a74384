import { useIsClient } from '@quendal/kit/lazy'
import { type ReactNode, use, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { HELD_PLACE } from './held-place'
import { SETTLE_DEADLINE_MS, Settling } from './settling'
import { type HoldScope, HoldScopeContext } from './turn-hold'

/** Marks a part that waits for something outside the block, such as being scrolled into view. */
export const BLOCK_DEFERRED_ATTR = 'data-block-deferred'
export const BLOCK_LOADING_SELECTOR = '[aria-busy="true"], [data-block-loading], [data-rich-content-host-loading]'
const RETRY_MS = 250
const LONGEST_DETAIL = 160

const canAnimate = () => typeof requestAnimationFrame === 'function' && !/jsdom/i.test(navigator.userAgent)
const hasBox = (element: Element | null) => element !== null && element.getClientRects().length > 0

export interface BlockSettleFrameProps {
  hold: boolean
  /** Called once the content shows. */
  onSettled?(): void
  children?: ReactNode
}

/** Lays its content out unseen, and shows it when it has stopped loading and growing, or has taken too long. */
export function BlockSettleFrame(props: BlockSettleFrameProps) {
  const isClient = useIsClient()
  const isInside = use(HoldScopeContext) !== null
  const [holds] = useState(() => props.hold && isClient && !isInside && canAnimate())
  return holds ? <HoldingFrame {...props} /> : <OpenFrame {...props} />
}

function OpenFrame({ onSettled, children }: BlockSettleFrameProps) {
  const tellSettled = useEffectEvent(() => onSettled?.())
  useEffect(() => tellSettled(), [])
  return children
}

function HoldingFrame({ onSettled, children }: BlockSettleFrameProps) {
  const content = useRef<HTMLDivElement>(null)
  const [isSettled, setSettled] = useState(false)
  const holds = useRef(0)
  const scope = useMemo<HoldScope>(
    () => ({
      hold() {
        holds.current += 1
        return () => {
          holds.current -= 1
        }
      },
    }),
    [],
  )

  useEffect(() => {
    if (isSettled) return
    const settling = new Settling()
    let timer: ReturnType<typeof setTimeout> | undefined
    let frame = 0
    const lookSoon = () => {
      frame = requestAnimationFrame(look)
    }

    function look(atMs: number) {
      const element = content.current
      if (!element) return lookSoon()
      const busy = [...element.querySelectorAll(BLOCK_LOADING_SELECTOR)]
      const isDeferred =
        holds.current === 0 && busy.length > 0 && busy.every((part) => part.closest(`[${BLOCK_DEFERRED_ATTR}]`))
      const { height } = element.getBoundingClientRect()
      const verdict = settling.judge({
        atMs,
        height,
        isBusy: holds.current > 0 || busy.length > 0,
        isWaiting: isDeferred || !(hasBox(element) || hasBox(element.parentElement)),
      })
      if (verdict === 'moving') return lookSoon()
      if (verdict === 'waiting') {
        timer = setTimeout(lookSoon, RETRY_MS)
        return
      }
      if (verdict === 'overdue') warnOverdue(holds.current, busy[0], height)
      setSettled(true)
    }

    lookSoon()
    return () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    }
  }, [isSettled])

  const tellSettled = useEffectEvent(() => onSettled?.())
  useEffect(() => {
    if (isSettled) tellSettled()
  }, [isSettled])

  return (
    <div
      data-block-settle={isSettled ? 'settled' : 'holding'}
      aria-busy={isSettled ? undefined : true}
      className={isSettled ? 'contents' : `relative ${HELD_PLACE}`}
    >
      <div ref={content} className={isSettled ? 'contents' : 'pointer-events-none invisible absolute inset-x-0 top-0'}>
        <HoldScopeContext value={scope}>{children}</HoldScopeContext>
      </div>
    </div>
  )
}

function warnOverdue(holds: number, busy: Element | undefined, height: number): void {
  const detail =
    holds > 0
      ? `${holds} stand-in(s) still loading.`
      : (busy?.outerHTML.slice(0, LONGEST_DETAIL) ?? `height ${Math.round(height)}`)
  console.warn(
    `[@quendal/rich-content] A block did not settle in ${SETTLE_DEADLINE_MS} ms, so it is shown as it is (it may still move).`,
    detail,
  )
}
