import { type MarkupKind, useMarkupDrawer } from '../../markup-drawer'

interface MarkupRootProps {
  'data-root'?: string
  'data-source'?: string
  'data-complete'?: string
}

/** A whole drawing or page in a text. */
export function MarkupRootElement({
  'data-root': root,
  'data-source': source = '',
  'data-complete': complete,
}: MarkupRootProps) {
  const draw = useMarkupDrawer()
  const kind: MarkupKind = root === 'svg' ? 'svg' : 'html'
  if (draw && complete === 'true') return <div data-markup-root={kind}>{draw(kind, source)}</div>
  return (
    <div data-markup-root={kind} data-markup-root-as-source="" className="my-4 rounded-lg border border-border">
      <div role="note" className="px-3 pt-2 text-xs text-muted-foreground">
        Shown as source
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and the keyboard must reach what does. */}
      <pre tabIndex={0} className="focus-ring max-h-96 overflow-auto px-3 py-2 text-xs">
        <code>{source}</code>
      </pre>
    </div>
  )
}
