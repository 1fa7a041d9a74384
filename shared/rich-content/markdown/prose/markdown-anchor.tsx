import { cn } from '@quendal/design-system/cn'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { type ComponentProps, type FocusEvent, type MouseEvent, useState } from 'react'
import { LINK_LOOK } from '../syntax/looks'
import { addressWithoutNavigating } from './address-without-navigating'
import { findAnchorTarget, footnoteText } from './anchor-targets'
import { FootnoteTip } from './footnote-tip'

const FLASH_MS = 1600

export interface MarkdownAnchorProps extends ComponentProps<'a'> {
  'data-footnote-ref'?: unknown
  'data-heading-anchor'?: unknown
}

const isSet = (mark: unknown) => mark !== undefined && mark !== false

function idOf(href = ''): string {
  const id = href.replace(/^#/, '')
  return nullIfThrown(() => decodeURIComponent(id)) ?? id
}

/**
 * What a key presses or changes. A link can lead out of its text, to a button of the app around it: with the keyboard there,
 * whoever reads on by the space bar would press that. References to notes are in the text, and its notes lead back to them.
 */
const CONTROLS =
  'a:not([data-footnote-ref]), button, input, select, textarea, summary, [contenteditable], [role], [tabindex="0"]'

/** Shows the element, and has the keyboard go on from there. */
function jumpTo(target: Element): void {
  for (let around: Element | null = target; around; around = around.parentElement) {
    if (around instanceof HTMLDetailsElement) around.open = true
  }
  const isStill = prefersReducedMotion()
  if (target instanceof HTMLElement && !target.matches(CONTROLS)) {
    if (target.tabIndex < 0) target.tabIndex = -1
    target.focus({ preventScroll: true })
  }
  target.scrollIntoView({ behavior: isStill ? 'auto' : 'smooth', block: 'start' })
  if (isStill) return
  target.animate([{ backgroundColor: 'hsl(var(--primary) / 0.18)' }, { backgroundColor: 'transparent' }], {
    duration: FLASH_MS,
    easing: 'ease-out',
  })
}

/** A link to a place in the text. That of a note shows what the note says. */
export function MarkdownAnchor({ className, onClick, ...props }: MarkdownAnchorProps) {
  const [tip, setTip] = useState<{ text: string; link: Element }>()
  const id = idOf(props.href)

  function showNote({ currentTarget: link }: { currentTarget: Element }) {
    const note = findAnchorTarget(link, id)
    const text = note ? footnoteText(note) : ''
    if (text !== '') setTip({ text, link })
  }
  const hideNote = () => setTip(undefined)

  function follow(event: MouseEvent<HTMLAnchorElement>) {
    onClick?.(event)
    if (event.defaultPrevented || event.metaKey || event.ctrlKey || event.shiftKey) return
    const target = findAnchorTarget(event.currentTarget, id)
    if (!target) return
    event.preventDefault()
    hideNote()
    jumpTo(target)
    // A page may forbid it, or have an address that can't be written to. The reader is where they wanted to be.
    nullIfThrown(() => addressWithoutNavigating(`#${encodeURIComponent(id)}`))
  }

  const handlers = {
    onClick: follow,
    ...(isSet(props['data-footnote-ref']) && {
      onPointerEnter: showNote,
      // Not when a jump back has come here by a press: nothing would take the note away again.
      onFocus: (event: FocusEvent<Element>) => event.currentTarget.matches(':focus-visible') && showNote(event),
      onPointerLeave: hideNote,
      onBlur: hideNote,
    }),
  }
  return (
    <>
      <a
        {...props}
        {...handlers}
        className={cn(
          !isSet(props['data-heading-anchor']) && LINK_LOOK,
          // A raised number is seen to be a link without a line under it.
          isSet(props['data-footnote-ref']) && 'no-underline hover:underline',
          className,
        )}
      />
      {tip && <FootnoteTip {...tip} />}
    </>
  )
}
