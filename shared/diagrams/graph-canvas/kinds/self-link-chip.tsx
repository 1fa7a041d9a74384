import { Button } from '@quendal/design-system/control-button'
import { RotateCcwGlyph } from '@quendal/icons/glyphs'

interface SelfLinkChipProps {
  readonly rowKey?: string
  readonly label?: string
  readonly title?: string
  readonly onPress?: () => void
}

/** Says on a box that it links to itself, or to a record of the same table. */
export function SelfLinkChip({
  rowKey,
  label = 'This table',
  title = 'Points to another record in this same table',
  onPress,
}: SelfLinkChipProps) {
  const icon = <RotateCcwGlyph size={12} />
  if (!onPress) {
    return (
      <span
        className="inline-flex max-w-full items-center gap-1 text-footnote text-muted-foreground"
        title={title}
        data-graph-row-key={rowKey}
      >
        {icon}
        <span className="truncate">{label}</span>
      </span>
    )
  }
  return (
    <Button
      variant="quiet"
      placement="inline"
      maxWidth="row"
      icon={icon}
      title={title}
      className="nopan nodrag"
      data-clickable
      data-graph-row-key={rowKey}
      onClick={(event) => {
        // The box must not take it for a press on itself.
        event.stopPropagation()
        onPress()
      }}
    >
      <span className="truncate">{label}</span>
    </Button>
  )
}
