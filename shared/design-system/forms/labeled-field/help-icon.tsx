/*
 * Draws a question mark with a panel of help, which can also offer copying and a call for
 * assistance. One state drives the panel: pointing and keyboard focus merely show it, a press pins
 * it. Mouse moves on the mark and on the panel share one timer, so the way from one to the other
 * doesn't close it, while focus, blur and presses act at once.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import {
  DeferredPopover,
  DeferredPopoverArrow,
  DeferredPopoverContent,
  DeferredPopoverTrigger,
} from '@quendal/design-system/deferred-face'
import { isKeyboardFocus } from '@quendal/design-system/input-mode/keyboard-focus'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { agentHintText } from '@quendal/design-system/tooltip/agent-hint'
import { CircleQuestionMarkGlyph, CopyGlyph, InfoGlyph, SparklesGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react'

export interface HelpIconProps {
  /** Each backslash with an "n" begins a new line. */
  text?: string
  /** Drawn in place of the text. */
  content?: ReactNode
  className?: string
  /**
   * Heads the panel and names both the mark and the panel, which are called "Help" without it.
   */
  title?: string
  /**
   * Adds a badge to the panel and checks nothing.
   */
  required?: boolean
  /** Offers to hand the question to an assistant. */
  onAiAssistance?(): void
  agentHint?: string | false
}

/**
 * The wait keeps the panel closed when the mouse only passes over the mark.
 */
const OPEN_AFTER_MS = 200
/**
 * Leaves the mouse time to cross the gap between the mark and the panel, where it is over neither.
 */
const CLOSE_AFTER_MS = 150
const COPIED_MS = 2000

/** A mark whose panel opens by pointing at it, by the keyboard and by a tap. */
export function HelpIcon({
  text,
  content,
  className,
  title = '',
  required = false,
  onAiAssistance,
  agentHint,
}: HelpIconProps) {
  // "pinned" by a press; "shown" only while the mouse or the keyboard is there.
  const [state, setState] = useState<'closed' | 'shown' | 'pinned'>('closed')
  const { copied, copies, flash } = useCopyFlash(COPIED_MS)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // A timer still waiting when the mark goes away must not set its state.
  useEffect(() => () => clearTimeout(timer.current), [])
  // This return has to stay below the hooks, since React needs the same hooks in each render, also
  // when the text arrives later.
  if (!text && !isGiven(content)) return null
  // Turns the two characters, a backslash and an "n", into a real line break, for the panel and
  // for the copy alike.
  const lines = text ? text.replaceAll('\\n', '\n') : undefined

  // Reads the state at the moment it runs, since a timer may have been set some renders ago. A
  // pinned panel stays as it is, so neither a blur nor a leaving mouse can close it.
  const show = (shown: boolean) => setState((now) => (now === 'pinned' ? now : shown ? 'shown' : 'closed'))
  // Only the latest wish counts: a mouse that leaves the mark and reaches the panel 100 ms later
  // cancels the closing due at 150 ms.
  function showAfter(delay: number, shown: boolean): void {
    clearTimeout(timer.current)
    timer.current = setTimeout(show, delay, shown)
  }
  // Touch is left out, because a tap opens the panel through its click.
  const hover = {
    onPointerEnter: ({ pointerType }: PointerEvent) => {
      // An open panel needs no wait. The delay of 0 still replaces a closing that is under way.
      if (pointerType === 'mouse') showAfter(state === 'closed' ? OPEN_AFTER_MS : 0, true)
    },
    onPointerLeave: ({ pointerType }: PointerEvent) => {
      if (pointerType === 'mouse') showAfter(CLOSE_AFTER_MS, false)
    },
  }

  // The panel takes the focus only when pinned. If a panel that merely shows took it, the mark
  // would lose focus and its onBlur would close the panel again.
  return (
    <DeferredPopover
      open={state !== 'closed'}
      onOpenChange={(open) => {
        // Drops an opening that still waits. With the mouse entering at 0 ms and presses at 50 and
        // 100 ms, the panel is pinned and closed, and the timer would otherwise show it again at
        // 200 ms.
        clearTimeout(timer.current)
        setState(open ? 'pinned' : 'closed')
      }}
    >
      <DeferredPopoverTrigger
        aria-label={title || 'Help'}
        data-agent-hint={agentHintText(content ?? lines, agentHint)}
        className={cn(
          'focus-ring relative inline-grid cursor-help place-items-center rounded-full align-middle text-muted-foreground after:absolute after:-inset-1 hover:text-foreground pointer-coarse:after:-inset-3.5',
          className,
        )}
        {...hover}
        onFocus={() => isKeyboardFocus() && show(true)}
        onBlur={() => show(false)}
        onClick={(event) => {
          // From the closed or the pinned state the press goes on to the popover, which reports
          // the change through onOpenChange.
          if (state !== 'shown') return
          // The press keeps the panel that only shows, instead of closing it.
          event.preventDefault()
          clearTimeout(timer.current)
          setState('pinned')
        }}
      >
        <CircleQuestionMarkGlyph className="size-4" />
      </DeferredPopoverTrigger>
      <DeferredPopoverContent
        aria-label={title || 'Help'}
        side="top"
        sideOffset={8}
        collisionPadding={10}
        sizing="fit"
        padding="none"
        textured
        // The text scrolls inside, since a panel that scrolls would cut its pointer off.
        className="flex max-w-[min(24rem,100vw-1.25rem)] overflow-visible"
        {...hover}
        onClick={stopPropagation}
        onPointerDown={stopPropagation}
        onEscapeKeyDown={() => setState('closed')}
        // Only a press is meant to go into the panel.
        onOpenAutoFocus={(event) => state !== 'pinned' && event.preventDefault()}
      >
        <div className="grid min-w-0 flex-1 gap-2 overflow-y-auto overscroll-contain p-3 text-callout">
          <div className="flex items-center gap-2">
            <InfoGlyph aria-hidden className="size-4 shrink-0 text-info-ink" />
            <span className="min-w-0 flex-1 font-semibold">{title}</span>
            {lines !== undefined && (
              <Button
                variant="quiet"
                icon={copied ? <CopiedCheck copies={copies} /> : <CopyGlyph />}
                aria-label="Copy to clipboard"
                onClick={async () => {
                  // The check mark flashes only after the copy has reported success.
                  if (await copyWithNotice(lines, 'Copied to clipboard')) flash()
                }}
              />
            )}
          </div>
          <div className="wrap-anywhere whitespace-pre-line">{content ?? lines}</div>
          {required && (
            <span className="inline-flex items-center gap-1.5 justify-self-start rounded-full border px-2 py-0.5 text-footnote">
              <span aria-hidden className="size-1.5 rounded-full bg-warning" />
              Required Field
            </span>
          )}
          {onAiAssistance && (
            <Button variant="primary" width="full" icon={<SparklesGlyph />} onClick={() => onAiAssistance()}>
              Get help
            </Button>
          )}
        </div>
        <DeferredPopoverArrow
          width={10}
          height={5}
          className="fill-popover drop-shadow-[0_1px_0_hsl(var(--foreground)/0.15)]"
        />
      </DeferredPopoverContent>
    </DeferredPopover>
  )
}
