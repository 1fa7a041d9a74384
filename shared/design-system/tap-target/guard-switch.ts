// All that a page loads of the guard while it is off.
import { assignRef } from '@quendal/kit/merge-refs'
import { type Ref, type RefCallback, useCallback } from 'react'
import { isTapTargetGuardOn, loadedGuard, setGuardFlag } from './guard/slots'

function withGuard(act: (guard: typeof import('./guard/entry')) => void): void {
  import('./guard/entry').then(act, (error: unknown) => console.error('[tap-target] the guard could not load', error))
}

/** A check for developers: marks tap buttons whose geometry or placing breaks the rules, and says so in the console. */
export function enableTapTargetGuard(on = true): void {
  setGuardFlag(on)
  if (on) withGuard((guard) => guard.startPillInsetScan())
}

export function guardedClassNameMisuse(className: string | undefined): string | undefined {
  return className && isTapTargetGuardOn() ? loadedGuard()?.classNameMisuse(className) : undefined
}

/** The reference of a tap box. It is renewed with the violation or the class, so that a change checks the box again. */
export function useTapGuardRef(
  ref: Ref<HTMLElement> | undefined,
  violation: string | undefined,
  className: string | undefined,
): RefCallback<HTMLElement> {
  return useCallback(
    (box) => {
      const release = assignRef(ref, box)
      if (!box || !isTapTargetGuardOn()) return release

      let attached = true
      if (violation) loadedGuard()?.report(box, violation)
      withGuard((guard) => attached && guard.guardMount(box, null, violation ?? guardedClassNameMisuse(className)))
      return () => {
        attached = false
        release()
        withGuard((guard) => guard.guardMount(null, box, undefined))
      }
    },
    [ref, violation, className],
  )
}
