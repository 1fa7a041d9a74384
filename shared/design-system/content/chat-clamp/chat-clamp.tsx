import { cn } from '@quendal/design-system/cn'
import {
  type CSSProperties,
  type FocusEvent,
  type ReactNode,
  type UIEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { ClampToggle } from './clamp-toggle'
import { useChatClampUnfold } from './policy'
import { sizeWatch } from './size-watch'

export interface ChatClampProps {
  /** The clamped height in pixels. */
  maxHeight?: number
  /** Content up to this height shows whole. */
  foldAbove?: number
  expandLabel?: string
  collapseLabel?: string
  defaultExpanded?: boolean
  /** Keeps a strip under the text for the control, which otherwise lies over it. */
  toggleBelowText?: boolean
  chevronToggle?: boolean
  /** An element of the content that must not stay hidden: the clamp opens for it, once. */
  revealSelector?: string
  className?: string
  wrapperClassName?: string
  contentClassName?: string
  style?: CSSProperties
  children?: ReactNode
}

const STRIP_PX = 28

/** For each kind of control: the fade's height, and its mask above a bottom inset. */
const FADES = {
  over: { px: 64, mask: () => 'linear-gradient(black calc(100% - 4rem), transparent)' },
  below: { px: 20, mask: () => 'linear-gradient(black calc(100% - 1.25rem), transparent)' },
  chevron: {
    px: 40,
    mask: (inset: number) =>
      `linear-gradient(black calc(100% - ${inset + 40}px), rgb(0 0 0 / 0.2) calc(100% - ${inset + 20}px), transparent calc(100% - ${inset}px))`,
  },
}

function insetsOf(viewport: Element): { top: number; bottom: number } {
  const style = getComputedStyle(viewport)
  const sum = (padding: string, border: string) => Number.parseFloat(padding) + Number.parseFloat(border) || 0
  return { top: sum(style.paddingTop, style.borderTopWidth), bottom: sum(style.paddingBottom, style.borderBottomWidth) }
}

const bottomWithin = (element: Element, content: Element) =>
  element.getBoundingClientRect().bottom - content.getBoundingClientRect().top

function firstMatch(content: Element, selector: string): Element | null {
  try {
    return content.querySelector(selector)
  } catch {
    // A selector that cannot be read matches nothing. Thrown, it would end the measuring of every clamp.
    return null
  }
}

/** Keeps tall content from taking over a conversation: it is cut, fades out, and opens at a press. */
export function ChatClamp({
  maxHeight = 384,
  foldAbove = maxHeight,
  expandLabel = 'Show more',
  collapseLabel = 'Show less',
  defaultExpanded = false,
  toggleBelowText = false,
  chevronToggle = false,
  revealSelector,
  className,
  wrapperClassName,
  contentClassName,
  style,
  children,
}: ChatClampProps) {
  const wrapper = useRef<HTMLDivElement>(null)
  const viewport = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const revealed = useRef(false)
  const [expanded, setExpanded] = useState(defaultExpanded)
  const [overflowing, setOverflowing] = useState(false)
  const [topInset, setTopInset] = useState(0)
  const [bottomInset, setBottomInset] = useState(0)

  const unfolded = useChatClampUnfold()
  const clamped = !expanded && !unfolded
  const cut = clamped && overflowing
  const kind = chevronToggle ? 'chevron' : toggleBelowText ? 'below' : 'over'
  const strip = kind === 'below' ? STRIP_PX : 0
  /** How far down the content is in plain sight while it is cut. */
  const clearHeight = maxHeight - strip - FADES[kind].px

  useLayoutEffect(() => {
    const [box, frame] = [content.current, viewport.current]
    if (!box || !frame) return
    sizeWatch().watch(box, () => {
      const overflows = box.offsetHeight > foldAbove + 1
      const insets = insetsOf(frame)
      const toReveal =
        revealSelector && clamped && overflows && !revealed.current ? firstMatch(box, revealSelector) : null
      const opens = toReveal !== null && bottomWithin(toReveal, box) > clearHeight
      return () => {
        revealed.current ||= toReveal !== null
        setOverflowing(overflows)
        setTopInset(insets.top)
        setBottomInset(insets.bottom)
        if (opens) setExpanded(true)
      }
    })
  }, [foldAbove, clearHeight, clamped, revealSelector])

  useLayoutEffect(() => {
    const box = content.current
    return () => {
      if (box) sizeWatch().forget(box)
    }
  }, [])

  function toggle(): void {
    setExpanded(!expanded)
    if (expanded && wrapper.current && wrapper.current.getBoundingClientRect().top < 0) {
      requestAnimationFrame(() => wrapper.current?.scrollIntoView({ block: 'nearest' }))
    }
  }

  // The browser would scroll the cut text up to what took the keyboard, and nobody could scroll it back.
  function openForFocus({ target, currentTarget }: FocusEvent): void {
    if (cut && currentTarget.contains(target) && bottomWithin(target, currentTarget) > clearHeight) setExpanded(true)
  }

  // So does a link to a place in the cut part, or a search. What it scrolled to then has to be found in the window.
  function openForScroll({ currentTarget: frame }: UIEvent<HTMLElement>): void {
    const { scrollTop } = frame
    if (!cut || scrollTop === 0) return
    flushSync(() => setExpanded(true))
    frame.style.scrollMarginTop = `${-scrollTop}px`
    frame.scrollIntoView()
    frame.style.scrollMarginTop = ''
  }

  const mask = cut ? FADES[kind].mask(bottomInset) : undefined
  return (
    <div
      ref={wrapper}
      data-chat-clamp=""
      data-clamp-state={unfolded ? 'unfolded' : !overflowing ? 'fits' : clamped ? 'clamped' : 'open'}
      className={cn('chat-clamp group/clamp relative min-w-0 max-w-full', wrapperClassName)}
      style={{ paddingBottom: cut && strip ? strip : undefined }}
    >
      <div
        ref={viewport}
        data-chat-clamp-viewport=""
        className={cn('overflow-x-auto overflow-y-hidden', className)}
        style={{ ...style, ...(cut && { maxHeight: maxHeight - strip + topInset + bottomInset, maskImage: mask }) }}
        onScroll={openForScroll}
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears the focus of the controls inside. */}
        <div ref={content} className={cn('flow-root', contentClassName)} onFocus={openForFocus}>
          {children}
        </div>
      </div>
      {overflowing && !unfolded && (
        <ClampToggle
          kind={kind}
          open={expanded}
          label={expanded ? collapseLabel : expandLabel}
          bottomInset={bottomInset}
          onToggle={toggle}
        />
      )}
    </div>
  )
}
