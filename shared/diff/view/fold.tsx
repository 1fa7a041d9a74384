/*
 * Draws the one line that stands for a run of hidden unchanged lines, either as a plain note or as
 * a button. It holds no state: a press calls onOpen, and the caller decides what opens.
 */
import { Button } from '@quendal/design-system/control-button'
import { UnfoldVerticalGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'

export type FoldStyle = 'expand' | 'summary'

interface FoldProps {
  count: number
  style: FoldStyle
  onOpen(): void
}

const lines = (count: number) => `unchanged line${count === 1 ? '' : 's'}`

/** Stands for the unchanged lines that it hides. */
export function Fold({ count, style, onOpen }: FoldProps) {
  // In this style there is nothing to press, so onOpen is not called from here.
  if (style === 'summary') {
    return (
      <div
        data-diff-fold-summary=""
        className="flex select-none items-center gap-2 py-0.5 font-sans text-muted-foreground text-xs"
      >
        <span className="h-px flex-1 bg-border" />
        {`${formatCount(count)} ${lines(count)}`}
        <span className="h-px flex-1 bg-border" />
      </div>
    )
  }
  return (
    <Button
      variant="quiet"
      size="xs"
      width="full"
      ink="muted"
      icon={<UnfoldVerticalGlyph />}
      title="Expand hidden unchanged lines"
      className="select-none font-sans"
      onClick={onOpen}
    >
      {`Expand ${formatCount(count)} ${lines(count)}`}
    </Button>
  )
}
