import { useMermaidPreferences } from '@quendal/rich-content/blocks/app-bindings/diagrams'
import { useThemeModeOrScope } from '@quendal/rich-content/blocks/app-bindings/theme'
import { useIslandBlockOptions } from '@quendal/rich-content/contexts'
import { useState } from 'react'
import { DEFAULT_MERMAID_STYLE, type MermaidStyle, resolveMermaidTheme, styleIn } from '../runtime/style'

/** How a drawing looks, by the nearest who has a say: its own menu, the page around, its text, the person, everybody. */
export function useBlockStyle(metadata: unknown) {
  const [chosen, setChosen] = useState<Partial<MermaidStyle>>({})
  const style: MermaidStyle = {
    ...DEFAULT_MERMAID_STYLE,
    ...styleIn(useMermaidPreferences()),
    ...styleIn(metadata),
    ...styleIn(useIslandBlockOptions()),
    ...chosen,
  }
  return {
    style,
    options: { ...style, theme: resolveMermaidTheme(style.theme, useThemeModeOrScope()) },
    choose: (choice: Partial<MermaidStyle>) => setChosen((last) => ({ ...last, ...choice })),
  }
}
