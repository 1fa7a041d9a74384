import { fieldOf } from '@quendal/kit/unknown-value'

export const MERMAID_THEMES = ['auto', 'default', 'dark', 'forest', 'neutral', 'base'] as const
export const MERMAID_LOOKS = ['classic', 'handDrawn'] as const
const MERMAID_LAYOUTS = ['dagre', 'elk'] as const

export interface MermaidStyle {
  /** `auto` follows the page. */
  readonly theme: (typeof MERMAID_THEMES)[number]
  readonly look: (typeof MERMAID_LOOKS)[number]
  readonly layout: (typeof MERMAID_LAYOUTS)[number]
}

export interface MermaidRenderOptions extends MermaidStyle {
  readonly theme: Exclude<MermaidStyle['theme'], 'auto'>
  /** Where the names of a pie's slices stand. */
  readonly pieLegend?: 'right' | 'bottom'
}

export const DEFAULT_MERMAID_STYLE: MermaidStyle = { theme: 'auto', look: 'classic', layout: 'dagre' }

const CHOICES = { theme: MERMAID_THEMES, look: MERMAID_LOOKS, layout: MERMAID_LAYOUTS } as const

const chosen = <Choice extends string>(choices: readonly Choice[], value: unknown): Choice | undefined =>
  choices.find((choice) => choice === value)

/** What a record says of the style, as far as that can be chosen. */
export function styleIn(record: unknown): Partial<MermaidStyle> {
  const theme = chosen(CHOICES.theme, fieldOf(record, 'theme'))
  const look = chosen(CHOICES.look, fieldOf(record, 'look'))
  const layout = chosen(CHOICES.layout, fieldOf(record, 'layout'))
  return { ...(theme && { theme }), ...(look && { look }), ...(layout && { layout }) }
}

export function resolveMermaidTheme(
  theme: MermaidStyle['theme'],
  mode: 'light' | 'dark',
): MermaidRenderOptions['theme'] {
  if (theme !== 'auto') return theme
  return mode === 'dark' ? 'dark' : 'default'
}

/** Drawings of one text differ only if these do. */
export const mermaidStyleKey = ({ theme, look, layout, pieLegend = 'right' }: MermaidRenderOptions): string =>
  [theme, look, layout, pieLegend].join('|')

/** The name by which the application's menus know the editor of diagrams. */
export const MERMAID_EDITOR_SURFACE = 'orvek-user/mermaid-editor'
