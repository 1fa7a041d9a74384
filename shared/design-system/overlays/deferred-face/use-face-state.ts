import { expectKeyboardFocus } from '@quendal/design-system/input-mode/keyboard-focus'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type OpenStateProps, useOpenState } from '@quendal/design-system/layers/use-open-state'
import { startPointerDrag } from '@quendal/design-system/window-drag/pointer-drag'
import { type RefObject, useCallback, useEffect, useId, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { DeferredLoader } from './loader'

export interface DeferredFace<Module> {
  /** The module, once it is there. */
  readonly eager: Module | null
  readonly open: boolean
  setOpen(open: boolean): void
  /** Starts loading. */
  warm(): void
  readonly contentId: string
  /** Whether the real trigger must take the focus when it shows. */
  readonly handoff: RefObject<boolean>
  readonly restingTrigger: RefObject<HTMLButtonElement | null>
  /** Keeps the resting trigger until this press is over: replaced under it, it would never get its click. */
  waitForRelease(press: Parameters<typeof startPointerDrag>[0]): void
}

const reported = new WeakSet<Promise<unknown>>()

export function useFaceState<Module>(
  { name, loader }: { name: string; loader: DeferredLoader<Module> },
  props: OpenStateProps,
): DeferredFace<Module> {
  const [eager, setEager] = useState(loader.current)
  const [open, setOpen] = useOpenState(props)
  const isOpen = useLatestRef(open)
  const contentId = useId()
  const handoff = useRef(false)
  const restingTrigger = useRef<HTMLButtonElement>(null)
  const released = useRef<Promise<unknown>>(undefined)
  const awaited = useRef<Promise<Module>>(undefined)

  const warm = useCallback(() => {
    const attempt = loader.load()
    if (attempt === awaited.current) return
    awaited.current = attempt
    attempt.then(
      async (module) => {
        let press: Promise<unknown> | undefined
        while (press !== released.current) {
          press = released.current
          await press
        }
        const { activeElement } = document
        const hasFocus = restingTrigger.current?.contains(activeElement)
        const wasReachedByKey = hasFocus && activeElement?.matches(':focus-visible')
        if (hasFocus) handoff.current = true
        // At once: a press that began before a later draw would lose its trigger.
        flushSync(() => setEager(() => module))
        // The real trigger takes the focus next. What opens at the keyboard's focus must open then too.
        if (wasReachedByKey) expectKeyboardFocus()
      },
      (error: unknown) => {
        if (!reported.has(attempt)) {
          console.error(`[design-system/${name}] the ${name} could not load; the next press tries again.`, error)
        }
        reported.add(attempt)
        // Left open, the next press would close it, and a later hover would make the panel pop up.
        handoff.current = false
        if (isOpen.current) setOpen(false)
      },
    )
  }, [loader, name, isOpen, setOpen])

  useEffect(() => {
    if (open && !eager) warm()
  }, [open, eager, warm])

  return useMemo(() => {
    const waitForRelease: DeferredFace<Module>['waitForRelease'] = (press) => {
      released.current = new Promise((resolve) => {
        startPointerDrag(press, { cursor: null, onMove() {}, onEnd: () => setTimeout(resolve) })
      })
    }
    return { eager, open, setOpen, warm, contentId, handoff, restingTrigger, waitForRelease }
  }, [eager, open, setOpen, warm, contentId])
}
