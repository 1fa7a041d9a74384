import { Button } from '@quendal/design-system/control-button'
import { DeferredPopover, DeferredPopoverContent, DeferredPopoverTrigger } from '@quendal/design-system/deferred-face'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { agentHintText } from '@quendal/design-system/tooltip/agent-hint'
import { CircleQuestionMarkGlyph, XGlyph } from '@quendal/icons/glyphs'

import {
  type FocusEvent,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useId,
  useRef,
  useState,
} from 'react'

/** Told on the document with the id of the help that opens: at most one is open. */
const OPEN_EVENT = 'orvek:field-help-open'
const CLOSE_DELAY_MS = 200

export interface FieldHelpProps {
  /** What the help is about. */
  label: ReactNode
  children: ReactNode
  triggerIcon?: ReactNode
  triggerLabel?: string
  /** Marks what the help is about as out of reach. The help itself opens all the same. */
  unavailable?: boolean
  agentHint?: string | false
}

/** The help of a label. It opens for the mouse, the keyboard and a tap, and stays while any of them is on it. */
export function FieldHelp(props: FieldHelpProps) {
  const { label, children, triggerIcon, unavailable, agentHint } = props
  const name = agentHintText(label) ?? ''
  const { open, setOpen, trigger, panel, handlers, openByFocus } = useFieldHelp()
  return (
    <DeferredPopover open={open} onOpenChange={setOpen}>
      <DeferredPopoverTrigger
        ref={trigger}
        aria-label={props.triggerLabel ?? `Help: ${name}`}
        aria-disabled={unavailable || undefined}
        data-agent-hint={agentHintText(children, agentHint)}
        className="focus-ring tap-floor -my-1.5 inline-grid size-7 shrink-0 place-items-center rounded-md text-muted-foreground hover:text-foreground"
        {...handlers}
        onPointerEnter={(event) => {
          handlers.onPointerEnter(event)
          if (event.pointerType === 'mouse') setOpen(true)
        }}
        onFocus={(event) => {
          handlers.onFocus(event)
          openByFocus()
        }}
        onClick={(event) => {
          // By itself the trigger would close what the mouse has just opened.
          event.preventDefault()
          setOpen(true)
        }}
      >
        {triggerIcon ?? <CircleQuestionMarkGlyph aria-hidden className="size-3.5" />}
      </DeferredPopoverTrigger>
      <DeferredPopoverContent
        ref={panel}
        align="start"
        sizing="fit"
        padding="md"
        aria-label={props.triggerLabel ?? `Help: ${name}`}
        className="orvek-config-help w-80 max-w-[calc(100vw-2rem)] font-normal text-sm"
        onOpenAutoFocus={(event) => event.preventDefault()}
        onCloseAutoFocus={(event) => event.preventDefault()}
        onEscapeKeyDown={() => {
          // The help may have opened for the mouse alone, while the keyboard is elsewhere.
          if (panel.current?.contains(document.activeElement)) focusInPlace(trigger.current)
          setOpen(false)
        }}
        {...handlers}
      >
        <div className="mb-1 flex items-center justify-between gap-2">
          <span className="wrap-anywhere min-w-0 font-medium">{label}</span>
          <Button
            variant="quiet"
            icon={<XGlyph />}
            aria-label={`Close help: ${name}`}
            onClick={() => {
              focusInPlace(trigger.current)
              setOpen(false)
            }}
          />
        </div>
        <div className="wrap-anywhere whitespace-pre-wrap">{children}</div>
      </DeferredPopoverContent>
    </DeferredPopover>
  )
}

function useFieldHelp() {
  const id = useId()
  const [open, show] = useState(false)
  const trigger = useRef<HTMLButtonElement>(null)
  const panel = useRef<HTMLDivElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** Who is on the trigger or the panel. `stays` keeps a closed help shut until the keyboard has left its trigger. */
  const facts = useRef({ pointed: false, focused: false, pressed: false, stays: false })

  function setOpen(next: boolean): void {
    clearTimeout(timer.current)
    facts.current.stays = !next && document.activeElement === trigger.current
    show(next)
    if (next) document.dispatchEvent(new CustomEvent(OPEN_EVENT, { detail: id }))
  }
  function closeSoon(): void {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => {
      if (!facts.current.pointed && !facts.current.focused) setOpen(false)
    }, CLOSE_DELAY_MS)
  }
  useEffect(() => () => clearTimeout(timer.current), [])

  const closeForAnother = useEffectEvent((event: Event) => {
    if ((event as CustomEvent<string>).detail !== id) setOpen(false)
  })
  useEffect(() => {
    if (!open) return
    document.addEventListener(OPEN_EVENT, closeForAnother)
    return () => document.removeEventListener(OPEN_EVENT, closeForAnother)
  }, [open])

  const handlers = {
    onPointerEnter({ pointerType }: PointerEvent): void {
      if (pointerType === 'mouse') facts.current.pointed = true
    },
    onPointerLeave({ pointerType }: PointerEvent): void {
      if (pointerType !== 'mouse') return
      facts.current.pointed = false
      closeSoon()
    },
    onPointerDown(): void {
      facts.current.pressed = true
    },
    onKeyDown({ key }: KeyboardEvent): void {
      if (key === 'Tab') facts.current.pressed = false
    },
    onFocus(_event: FocusEvent): void {
      clearTimeout(timer.current)
      if (!facts.current.pressed) facts.current.focused = true
    },
    onBlur({ relatedTarget }: FocusEvent): void {
      const next = relatedTarget as Node | null
      if (trigger.current?.contains(next) || panel.current?.contains(next)) return
      Object.assign(facts.current, { focused: false, pressed: false, stays: false })
      closeSoon()
    },
  }
  const openByFocus = () => !facts.current.stays && setOpen(true)
  return { open, setOpen, trigger, panel, handlers, openByFocus }
}
