import type { NodeProps } from '@xyflow/react'
import type { ComponentType } from 'react'

/** What notes and frames are drawn from. */
export interface InfoData {
  readonly spec_type?: string
  /** A note's. */
  readonly text?: unknown
  readonly color?: unknown
  readonly label?: unknown
  readonly title?: unknown
  readonly description?: unknown
  /** A frame's, shown after its title. */
  readonly count?: unknown
  /** It can be resized even where it can't be written in. */
  readonly editing?: unknown
  /** A frame's: what it holds is put away. */
  readonly closed?: unknown
}

/** What can be done with a note or frame, and what is happening to it. */
export interface InfoBehaviour {
  readonly readOnly?: boolean
  onChange?(patch: Partial<InfoData>): void
  onResize?(size: { readonly width: number; readonly height: number }): void
  onRemove?(): void
  /** Runs at each press, before the face's own answer. */
  onSelect?(): void
  /** It is proposed, and not accepted yet. */
  readonly pending?: boolean
  readonly unsaved?: boolean
  /** It starts by being written in. */
  readonly autoFocus?: boolean
}

interface CornerActionsProps {
  readonly id: string
  readonly data: InfoData
}

export interface InfoFaceOptions {
  /** A hook. Without it, the box's own data says what can be done. */
  readonly useBehaviour?: (id: string, data: InfoData) => InfoBehaviour
  readonly Markdown?: ComponentType<{ readonly text: string }>
  /** Notes can be dictated unless this is false. */
  readonly voice?: boolean
  readonly fieldMenu?: boolean
  readonly CornerActions?: ComponentType<CornerActionsProps>
  /** A hook: frames have their title within them. */
  readonly useClassicFrame?: () => boolean
  readonly frameDescription?: boolean
  /** Frames take lines unless this is false. */
  readonly frameHandles?: boolean
}

export type InfoFaceProps = Pick<NodeProps, 'id' | 'selected'> & { readonly data: InfoData }

const functionIn = <Call extends (...facts: never[]) => void>(value: unknown) =>
  typeof value === 'function' ? (value as Call) : undefined

/** As the box's own data says. */
export const behaviourIn = (_id: string, data: InfoData): InfoBehaviour => {
  const { readOnly, onChange, onResize, onRemove, onSelect, pending, unsaved, autoFocus } = data as Record<
    string,
    unknown
  >
  return {
    readOnly: readOnly === true,
    onChange: functionIn(onChange),
    onResize: functionIn(onResize),
    onRemove: functionIn(onRemove),
    onSelect: functionIn(onSelect),
    pending: pending === true,
    unsaved: unsaved === true,
    autoFocus: autoFocus === true,
  }
}

export const textIn = (value: unknown): string => (typeof value === 'string' ? value : '')
