/*
 * Turns the edit functions found in a context into the behaviour of one information box: bound to
 * its id where they are provided, and read-only where the context holds none.
 */
import { sharedContext } from '@quendal/kit/shared-context'
import { useContext } from 'react'
import type { InfoBehaviour, InfoData } from '../../graph-canvas/information/face-options'

export interface InfoEdits {
  change(id: string, patch: Partial<InfoData>): void
  remove(id: string): void
}

/** Missing while the diagram can't be edited. */
export const InfoEditsContext = sharedContext<InfoEdits | undefined>('quendal.diagram-block.info-edits', undefined)

export function useInfoBehaviour(id: string): InfoBehaviour {
  const edits = useContext(InfoEditsContext)
  if (!edits) return { readOnly: true }
  return { onChange: (patch) => edits.change(id, patch), onRemove: () => edits.remove(id) }
}
