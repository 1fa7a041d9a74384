import type { DirectiveRenderer } from '../directives/renderers'
import { referenceGlyph } from '../reference/glyphs'

const ScopeTypeGlyph = referenceGlyph('scope_type')

/** Says that an agent has shortened what it remembers of the conversation. */
export const ContextGroomRenderer: DirectiveRenderer = ({ directive: { items } }) => (
  <span className="inline-flex max-w-full items-center gap-1.5 text-callout text-muted-foreground">
    <ScopeTypeGlyph className="size-3.5 shrink-0" />
    <span className="min-w-0">
      Context compacted
      {items.length > 0 && ` · ${items.length} ${items.length === 1 ? 'result' : 'results'} stubbed`}
    </span>
  </span>
)
