import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { type ComponentType, type FunctionComponent, Suspense, useEffect, useState, useSyncExternalStore } from 'react'
// The record of presses must be running before the first one: a dialog finds its opener there.
import '@quendal/design-system/focus/press-record'
import { DeferredDialogPendingFace } from './pending-face'

export interface DeferredDialog<Props> extends FunctionComponent<Props> {
  /** Starts the load, or joins it, so that the first opening need not wait. */
  preload(): Promise<ComponentType<Props>>
}

/** A loader that also tells whether its latest load has failed. */
function createWatchedLoader<Loaded>(start: () => Promise<Loaded>) {
  const listeners = new Set<() => void>()
  let failed = false
  function setFailed(next: boolean) {
    failed = next
    // A load may start in the middle of a draw.
    for (const listener of listeners) queueMicrotask(listener)
  }
  const loader = createDeferredLoader(() => {
    setFailed(false)
    const attempt = start()
    attempt.catch(() => setFailed(true))
    return attempt
  })
  function subscribe(listener: () => void) {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  return { ...loader, subscribe, hasFailed: () => failed }
}

/** A dialog that loads nothing until it is first opened, and from then on stays mounted, so that it can close in motion. */
export function deferredDialog<Props extends object>(
  displayName: string,
  load: () => Promise<ComponentType<Props>>,
  isOpen: (props: Props) => boolean,
): DeferredDialog<Props> {
  const loader = createWatchedLoader(load)
  const Lazy = lazyWithRecovery(async () => ({ default: await loader.load() }))

  function Opened({ open, dialogProps }: { open: boolean; dialogProps: Props }) {
    // Loaded code is drawn directly, since a lazy component would suspend once even so.
    const [Dialog, setDialog] = useState(() => loader.current() ?? Lazy)
    const failed = useSyncExternalStore(loader.subscribe, loader.hasFailed, () => false)

    // An owner whose dialog never came still takes it for open, so pressing its button again changes nothing there.
    useEffect(() => {
      if (!failed || !open) return
      function loadAgain() {
        loader.load().then(
          (Loaded) => setDialog(() => Loaded),
          () => {
            // The recovery has told of the first failure, and the next press tries once more.
          },
        )
      }
      document.addEventListener('click', loadAgain, true)
      return () => document.removeEventListener('click', loadAgain, true)
    }, [failed, open])

    return (
      <Suspense fallback={open && !failed && <DeferredDialogPendingFace />}>
        <Dialog {...dialogProps} />
      </Suspense>
    )
  }

  function Deferred(props: Props) {
    const open = isOpen(props)
    const [hasOpened, setHasOpened] = useState(open)
    if (open && !hasOpened) setHasOpened(true)
    return hasOpened ? <Opened open={open} dialogProps={props} /> : null
  }

  return Object.assign(Deferred, { displayName, preload: loader.load })
}
