import { InlineTextDiff } from '@quendal/diff/react'

export interface DiffCanvasProps {
  oldValue: string
  newValue: string
  split: boolean
}

/** The comparison itself, which is loaded only when there are two texts to compare. */
export default function DiffCanvas({ oldValue, newValue, split }: DiffCanvasProps) {
  return (
    <div className="p-2 text-[0.8125rem]">
      <InlineTextDiff original={oldValue} modified={newValue} view={split ? 'split' : 'inline'} />
    </div>
  )
}
