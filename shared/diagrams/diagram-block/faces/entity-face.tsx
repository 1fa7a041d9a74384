/*
 * Draws a table as a card with a filled header, which holds an icon and the name, and a monospaced
 * list of columns below it. The words come from labelOf and attributeLines, which turn loosely
 * typed data into plain text, so nothing here checks the shape of the data. FaceRoot gives the
 * colours and the status mark, and BoxHandles the places where lines join.
 */
import { cn } from '@quendal/design-system/cn'
import { IconResolver, NO_ICON } from '@quendal/icons/by-name'
import { BoxHandles, type FaceProps, FaceRoot, labelOf, sidesOf } from './face-parts'
import { attributeLines } from './words'

/** A table of a data model with its columns. */
export function EntityFace(props: FaceProps) {
  const { id, data, selected } = props
  const label = labelOf(props)
  // An attribute { name: 'id', type: 'int' } becomes "id: int". Those without words are dropped,
  // and a value that is no array gives an empty list, so that no bare list is drawn.
  const attributes = attributeLines(data.attributes)
  // 'Square' counts as no choice, just like 'none' or a missing icon: the header then shows
  // 'Table'.
  const hasIcon = data.icon !== undefined && data.icon !== 'none' && data.icon !== 'Square'
  return (
    <FaceRoot
      id={id}
      data={data}
      face="entity"
      className={cn(
        'min-w-45 max-w-80 overflow-hidden rounded-lg border bg-card shadow-sm',
        selected ? 'border-primary ring-2 ring-primary' : 'border-primary/40',
      )}
    >
      <p
        title={label}
        className="flex items-center gap-2 bg-primary px-3 py-1.5 font-bold text-primary-foreground text-sm"
      >
        <span aria-hidden className="shrink-0">
          <IconResolver fallbackIcon={NO_ICON} iconName={hasIcon ? data.icon : 'Table'} className="size-3.5" />
        </span>
        <span dir="auto" className="min-w-0 [overflow-wrap:anywhere]">
          {label}
        </span>
      </p>
      {attributes.length > 0 && (
        <ul className="divide-y font-mono text-xs">
          {attributes.map((attribute, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: Two columns may have one name, and none keeps a state.
            <li key={index} className="px-3 py-1 [overflow-wrap:anywhere]">
              {attribute}
            </li>
          ))}
        </ul>
      )}
      <BoxHandles editing={data.editing} {...sidesOf(props)} />
    </FaceRoot>
  )
}
