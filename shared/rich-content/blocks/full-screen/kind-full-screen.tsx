/*
 * Gives a view a frame that shows it full screen, by its own overlay or through the host. The
 * outermost frame holds the state and passes it down by context, with a function by which views
 * inside offer a title. Frames nested in it add neither state nor overlay.
 */
import { useKindFullScreenHost } from '@quendal/rich-content/blocks/app-bindings/kinds'
import { type ReactNode, type RefObject, use, useCallback, useMemo, useRef, useState } from 'react'
import { FullScreenOverlay } from './overlay'
import {
  FullScreenStateContext,
  FullScreenTitleContext,
  isIslandPresentation,
  type KindFullScreenState,
  useKindFullScreenTitle,
} from './state'

/** What the host is told of the view. No view knows the id of its block. */
const VIEW = { blockId: null }

function useFrameState(slot: RefObject<HTMLElement | null>) {
  const host = useKindFullScreenHost()
  // An object and not the bare height, since an unmeasured slot gives undefined and must still
  // count as open.
  const [opened, setOpened] = useState<{ readonly height: number | undefined }>()
  const available = host ? host.available : !isIslandPresentation()
  const isOpen = opened !== undefined

  const state = useMemo<KindFullScreenState>(() => {
    // A host without `open` leaves the showing to the overlay. One with `open` but no `close` gets
    // no closing button in the header.
    const shared = { available, closesHere: !host?.open, headerCloses: !host?.open || Boolean(host.close) }
    if (host?.open) {
      return {
        ...shared,
        active: host.active === true,
        open: () => available && host.open?.(VIEW),
        close: () => host.close?.(VIEW),
      }
    }
    return {
      ...shared,
      active: isOpen,
      // Measured while the view still stands in the page. At 320 the slot keeps a minimum height
      // of 320, so what follows doesn't move up.
      open: () => available && setOpened({ height: slot.current?.offsetHeight }),
      close: () => setOpened(undefined),
    }
  }, [host, available, isOpen, slot])
  return { state, height: opened?.height }
}

/** The titles that views inside have offered, in their order. */
function useOfferedTitles() {
  const [titles, setTitles] = useState<readonly { readonly title: string }[]>([])
  const offer = useCallback((title: string) => {
    // Entries are compared by identity: when two views offer "Sales" and one goes, only its own
    // entry is removed.
    const entry = { title }
    setTitles((entries) => [...entries, entry])
    return () => setTitles((entries) => entries.filter((other) => other !== entry))
  }, [])
  return { first: titles[0]?.title, offer }
}

function Frame({ title, children }: KindFullScreenProps) {
  const slot = useRef<HTMLDivElement>(null)
  const { state, height } = useFrameState(slot)
  const { first, offer } = useOfferedTitles()
  return (
    <FullScreenStateContext value={state}>
      <FullScreenTitleContext value={offer}>
        {state.closesHere ? (
          <FullScreenOverlay
            active={state.active}
            onClose={state.close}
            title={title?.trim() || first}
            height={height}
            slotRef={slot}
          >
            {children}
          </FullScreenOverlay>
        ) : (
          children
        )}
      </FullScreenTitleContext>
    </FullScreenStateContext>
  )
}

function InnerFrame({ title, children }: KindFullScreenProps) {
  useKindFullScreenTitle(title)
  return children
}

export interface KindFullScreenProps {
  title?: string | null
  children: ReactNode
}

/** Lets a view be taken full screen. Inside another frame it only offers its title to that one. */
export function KindFullScreen(props: KindFullScreenProps) {
  return use(FullScreenStateContext) ? <InnerFrame {...props} /> : <Frame {...props} />
}
