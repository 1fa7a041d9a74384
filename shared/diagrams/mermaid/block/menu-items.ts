import {
  CheckGlyph,
  CodeGlyph,
  CopyGlyph,
  DownloadGlyph,
  FolderUpGlyph,
  MaximizeGlyph,
  PaletteGlyph,
} from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { MERMAID_LOOKS, MERMAID_THEMES, type MermaidStyle } from '../runtime/style'
import type { useDiagramActions } from './diagram-actions'

interface DiagramMenu {
  readonly actions: ReturnType<typeof useDiagramActions>
  readonly style: MermaidStyle
  choose(choice: Partial<MermaidStyle>): void
  saveDefault(style: MermaidStyle): unknown
  readonly showsSource: boolean
  toggleSource(): void
  /** The page around has its own way to show the source. */
  readonly hidesSourceRow: boolean
  /** The app keeps files for the person. */
  readonly keepsFiles: boolean
  /** Nothing where no canvas can open. */
  openInCanvas?: () => unknown
  /** Why the canvas is switched off here. */
  readonly canvasOff?: string
}

const LOOK_WORDS = { classic: 'Classic', handDrawn: 'Hand-drawn' } as const

const selected = (isSelected: boolean) => (isSelected ? { description: 'Selected' } : {})

/** The diagram's own actions. The layouts are left out, since the renderer has only one. */
export function diagramMenuItems(menu: DiagramMenu): MenuItem[] {
  const { actions, style, choose, saveDefault, showsSource, toggleSource, openInCanvas, canvasOff } = menu
  const items: MenuItem[] = [
    {
      key: 'copy',
      label: actions.isCopied ? 'Copied' : 'Copy diagram source',
      icon: actions.isCopied ? CheckGlyph : CopyGlyph,
      action: actions.copySource,
    },
    {
      key: 'source',
      label: showsSource ? 'Hide source' : 'Show source',
      icon: CodeGlyph,
      hidden: menu.hidesSourceRow,
      action: toggleSource,
    },
    {
      key: 'style',
      label: 'Diagram style',
      icon: PaletteGlyph,
      children: [
        ...MERMAID_THEMES.map((theme) => ({
          key: `theme-${theme}`,
          label: `Theme: ${theme}`,
          ...selected(theme === style.theme),
          action: () => choose({ theme }),
        })),
        ...MERMAID_LOOKS.map((look) => ({
          key: `look-${look}`,
          label: `Style: ${LOOK_WORDS[look]}`,
          ...selected(look === style.look),
          action: () => choose({ look }),
        })),
        { key: 'style-default', label: 'Save as my default', icon: CheckGlyph, action: () => saveDefault(style) },
      ],
    },
    {
      key: 'export',
      label: 'Export diagram',
      icon: DownloadGlyph,
      children: [
        { key: 'svg', label: 'Download SVG', action: actions.saveSvg },
        { key: 'png', label: 'Download PNG', action: actions.savePng },
        { key: 'mmd', label: 'Download source (.mmd)', action: actions.saveSource },
      ],
    },
    {
      key: 'files',
      label: 'Save to my files',
      icon: FolderUpGlyph,
      hidden: !menu.keepsFiles,
      action: actions.saveToFiles,
    },
    {
      key: 'canvas',
      label: 'Open in canvas',
      icon: MaximizeGlyph,
      hidden: !openInCanvas,
      ...(canvasOff && { disabled: true, description: canvasOff }),
      action: openInCanvas,
    },
  ]
  return items.map(withoutNotice)
}

/** Each action says itself what came of it. */
const withoutNotice = (item: MenuItem): MenuItem => ({
  ...item,
  showToast: false,
  ...(item.children && { children: item.children.map(withoutNotice) }),
})
