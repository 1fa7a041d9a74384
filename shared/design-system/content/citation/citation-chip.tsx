import { loadChunk } from '@quendal/kit/chunk-loading'
import { type ComponentType, useState } from 'react'
import { CitationFace, type CitationLook } from './citation-face'
import type { CitationPopoverProps } from './citation-popover'
import type { CitationPopoverBodyProps } from './citation-popover-body'

export interface CitationChipProps extends CitationLook, CitationPopoverBodyProps {}

type Stage = { at: 'rest' } | { at: 'loading' } | { at: 'loaded'; Popover: ComponentType<CitationPopoverProps> }

/**
 * Names the source of a statement, and shows its card at a press. The popover's code loads then. That is no lazy
 * component, which draws a gap when its load fails: here the face stays, and the next press loads again.
 */
export function CitationChip({ locator, excerpt, clampExcerpt, onOpen, openLabel, ...look }: CitationChipProps) {
  const [stage, setStage] = useState<Stage>({ at: 'rest' })
  if (stage.at === 'loaded') {
    return (
      <stage.Popover
        look={look}
        card={{ icon: look.icon, label: look.label, locator, excerpt, clampExcerpt, onOpen, openLabel }}
      />
    )
  }

  async function load(): Promise<void> {
    setStage({ at: 'loading' })
    try {
      const { CitationPopover } = await loadChunk(() => import('./citation-popover'))
      setStage({ at: 'loaded', Popover: CitationPopover })
    } catch (error) {
      console.error('[design-system] the card of a citation did not load', error)
      setStage({ at: 'rest' })
    }
  }

  return (
    <CitationFace
      {...look}
      aria-haspopup="dialog"
      {...(stage.at === 'loading' ? { 'aria-busy': true } : { onClick: load })}
    />
  )
}
