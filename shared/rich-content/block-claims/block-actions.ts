import type { ReactNode } from 'react'

export interface BlockActions {
  readonly actions: ReactNode
  readonly selected: boolean
}

const NONE: BlockActions = { actions: null, selected: false }

/** What the embedding offers for the block around. No frame offers anything yet. */
export const useBlockActions = (): BlockActions => NONE
