import { globalSlot } from '@quendal/kit/global-slot'
import type { ComponentType } from 'react'

export type DiffTheme = 'light' | 'dark'

/** What a host's own code editor gets to show two texts. */
export interface HeavyDiffProps {
  original: string
  modified: string
  language: string | undefined
  originalLabel: string | undefined
  modifiedLabel: string | undefined
  view: 'split' | 'inline'
  theme: DiffTheme | undefined
  readOnly: boolean
  wordWrap: boolean
  showLabels: boolean
  className: string | undefined
}

export type HeavyDiffRenderer = ComponentType<HeavyDiffProps>

const slot = () =>
  globalSlot<{ renderer: HeavyDiffRenderer | null }>('quendal.diff.heavy-renderer', () => ({ renderer: null }))

export const heavyDiffRenderer = (): HeavyDiffRenderer | null => slot().renderer

/** Lets a host show code and large texts in an editor of its own. What is drawn already takes it at its next draw. */
export function setHeavyDiffRenderer(renderer: HeavyDiffRenderer | null): void {
  slot().renderer = renderer
}
