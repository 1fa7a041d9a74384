/*
 * Puts a target handle on the left edge of a box and a source handle on the right, without ids
 * unless the caller passes them.
 */
import { Handle, Position } from '@xyflow/react'

const DOT = 'size-2! min-h-0! min-w-0! border-0! bg-muted-foreground!'

/** Where lines reach and leave an information box. */
export function InfoHandles({ ids }: { readonly ids?: { readonly target: string; readonly source: string } }) {
  return (
    <>
      <Handle type="target" position={Position.Left} className={DOT} id={ids?.target} />
      <Handle type="source" position={Position.Right} className={DOT} id={ids?.source} />
    </>
  )
}
