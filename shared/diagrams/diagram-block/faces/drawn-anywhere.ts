import { memo } from 'react'
import type { NodeFace } from '../../graph-canvas/edit-marks/with-edit-marks'
import type { FaceProps } from './face-parts'

const PLACE: ReadonlySet<string> = new Set<keyof FaceProps>(['positionAbsoluteX', 'positionAbsoluteY'])

/** A face that is the same wherever its box stands, so that an arrangement of hundreds of boxes draws none of them anew. */
export const drawnAnywhere = (Face: NodeFace): NodeFace =>
  memo(Face, (before, now) =>
    Object.entries(now).every(([name, value]) => PLACE.has(name) || before[name as keyof typeof before] === value),
  )
