import { sharedContext } from '@quendal/kit/shared-context'
import { use, useLayoutEffect } from 'react'
import { useBlockMenuOptions } from '../menu/contexts'

export interface KindFullScreenState {
  /** Full screen can be opened here. */
  readonly available: boolean
  readonly active: boolean
  open(): void
  close(): void
  /** The frame itself shows the view full screen, and not the host. */
  readonly closesHere: boolean
  /** A button in the view's header may close it. */
  readonly headerCloses: boolean
}

const nothing = () => {}

const NOT_AVAILABLE: KindFullScreenState = Object.freeze({
  available: false,
  active: false,
  open: nothing,
  close: nothing,
  closesHere: false,
  headerCloses: false,
})

type Release = () => void

/** Null outside of any frame. */
export const FullScreenStateContext = sharedContext<KindFullScreenState | null>(
  '@quendal/rich-content/full-screen-state',
  null,
)
/** Offers a title to the frame around. */
export const FullScreenTitleContext = sharedContext<((title: string) => Release) | null>(
  '@quendal/rich-content/full-screen-title',
  null,
)
/** Says that something inside draws the button that closes. */
export const FullScreenCloseContext = sharedContext<(() => Release) | null>(
  '@quendal/rich-content/full-screen-close',
  null,
)

/** The state of the frame around. Where the block's presentation rules full screen out, it can only be closed. */
export function useKindFullScreen(): KindFullScreenState {
  const state = use(FullScreenStateContext) ?? NOT_AVAILABLE
  const isRuledOut = useBlockMenuOptions()?.full_screen === false
  return isRuledOut && state.available && !state.active ? { ...state, available: false, open: nothing } : state
}

/** Names the view for the frame around, which may have no title of its own. */
export function useKindFullScreenTitle(title: string | null | undefined): void {
  const offer = use(FullScreenTitleContext)
  const offered = title?.trim()
  useLayoutEffect(() => (offered ? offer?.(offered) : undefined), [offer, offered])
}

export function useKindFullScreenCloseClaim(claims: boolean): void {
  const claim = use(FullScreenCloseContext)
  useLayoutEffect(() => (claims ? claim?.() : undefined), [claim, claims])
}

/** The document shows this one block alone. */
export const isIslandPresentation = (): boolean => document.documentElement.hasAttribute('data-island-presentation')
