import { useMermaidPreferences } from '@quendal/rich-content/blocks/app-bindings/diagrams'
import { useThemeModeOrScope } from '@quendal/rich-content/blocks/app-bindings/theme'
import { MermaidRenderer, type MermaidRendererProps } from './renderer'
import { DEFAULT_MERMAID_STYLE, type MermaidStyle, resolveMermaidTheme, styleIn } from './runtime/style'

type Metadata = Readonly<Record<string, unknown>> | null

export interface MermaidViewProps extends Omit<MermaidRendererProps, 'options' | 'onLadderResult'> {
  readonly metadata?: Metadata
}

function useOptions(metadata: Metadata | undefined, defaults: Partial<MermaidStyle>) {
  const style = { ...DEFAULT_MERMAID_STYLE, ...defaults, ...styleIn(metadata) }
  return { ...style, theme: resolveMermaidTheme(style.theme, useThemeModeOrScope()) }
}

/** A diagram alone, in the person's own style. */
export function MermaidView({ metadata, ...props }: MermaidViewProps) {
  return <MermaidRenderer {...props} options={useOptions(metadata, styleIn(useMermaidPreferences()))} />
}

export type StandaloneMermaidViewProps = Pick<
  MermaidViewProps,
  'source' | 'metadata' | 'className' | 'viewportMaxHeight' | 'fillHeight'
>

/** A diagram alone, in the style that everybody begins with. */
export function StandaloneMermaidView({
  source,
  metadata,
  className,
  viewportMaxHeight,
  fillHeight,
}: StandaloneMermaidViewProps) {
  const options = useOptions(metadata, {})
  return <MermaidRenderer {...{ source, options, className, viewportMaxHeight, fillHeight }} />
}
