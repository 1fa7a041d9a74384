import { Button } from '@quendal/design-system/control-button'
import { CheckGlyph, CopyGlyph } from '@quendal/icons/glyphs'

interface CompactCodeHeaderProps {
  language?: string
  isCopied: boolean
  onCopy(): void
}

export function CompactCodeHeader({ language, isCopied, onCopy }: CompactCodeHeaderProps) {
  return (
    <div data-code-header="compact" className="flex min-w-0 items-center justify-between gap-2 px-3 py-0.5">
      <span className="truncate text-footnote text-muted-foreground uppercase">{language || 'text'}</span>
      <Button
        variant="quiet"
        icon={isCopied ? <CheckGlyph /> : <CopyGlyph />}
        aria-label={isCopied ? 'Copied' : 'Copy code'}
        title={isCopied ? 'Copied!' : 'Copy code'}
        onClick={(event) => {
          event.stopPropagation()
          onCopy()
        }}
      />
    </div>
  )
}
