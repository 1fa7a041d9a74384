import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { XGlyph } from '@quendal/icons/glyphs'
import type { InfoBehaviour, InfoData, InfoFaceOptions } from './face-options'

interface InfoCornerProps {
  readonly id: string
  readonly data: InfoData
  readonly behaviour: InfoBehaviour
  readonly selected: boolean
  /** The name of the button that removes it. */
  readonly label: string
  readonly options: InfoFaceOptions
  readonly className?: string
}

export const hasCorner = ({ readOnly, onRemove }: InfoBehaviour, { CornerActions }: InfoFaceOptions): boolean =>
  !readOnly && (onRemove !== undefined || CornerActions !== undefined)

/** What else can be done with a note or frame. It shows once that is selected, pointed at or reached by keyboard. */
export function InfoCorner({ id, data, behaviour, selected, label, options, className }: InfoCornerProps) {
  const { onRemove } = behaviour
  const { CornerActions } = options
  if (!hasCorner(behaviour, options)) return null
  return (
    <div
      className={cn(
        'nodrag nopan absolute z-1 flex items-center gap-0.5 transition-opacity',
        !selected && 'opacity-0 focus-within:opacity-100 group-hover/info:opacity-100',
        className,
      )}
      data-info-corner
    >
      {CornerActions && <CornerActions id={id} data={data} />}
      {onRemove && (
        <Button
          variant="quiet"
          size="xs"
          icon={<XGlyph size={14} />}
          aria-label={label}
          title={label}
          onClick={(event) => {
            event.stopPropagation()
            onRemove()
          }}
        />
      )}
    </div>
  )
}

/** Says that something isn't saved yet. */
export const UnsavedMark = () => (
  <span
    role="img"
    aria-label="Not saved yet"
    title="Not saved yet"
    className="absolute right-2 bottom-2 size-2 rounded-full bg-warning"
    data-info-unsaved
  />
)
