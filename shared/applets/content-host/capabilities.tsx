// Everything that rich content gets from this application, and the module behind each piece. Whoever builds a piece adds
// its line here, and nowhere else. All of it loads when it is first needed.

import { useMermaidPreferences, useSetMermaidPreferences } from '@quendal/diagrams/mermaid/preferences'
import { clientLazy } from '@quendal/kit/lazy'
import { ownValue } from '@quendal/kit/own-key'
import type { PrepareBlock } from '@quendal/print/markdown/print-form'
import type { AppBindings } from '@quendal/rich-content/app-bindings/app-record'
import { artifactHost } from '@quendal/rich-content/artifacts/stage'
import type { ViewFamily, ViewsOfFamily } from '@quendal/rich-content/blocks/renderer/view-props'
import type { HostCapabilities } from '@quendal/rich-content/host'
import { KindValue } from './kind-value'
import { Reply } from './reply/reply'
import { useOpenSaveToTable } from './save-to-table/opener'

type Families = {
  readonly [Family in ViewFamily]?: {
    /** In pixels, kept while it loads. */
    readonly minHeight: number
    readonly load: () => Promise<ViewsOfFamily<Family>>
  }
}

/** Views of blocks. Those that are missing here are drawn in a plain way. */
export const FAMILIES: Families = {
  diagram: {
    minHeight: 240,
    load: async () => ({
      ...(await import('@quendal/diagrams/diagram-artifact/diagram-from-source')),
      default: (await import('@quendal/diagrams/diagram-block')).default,
    }),
  },
}

/** Forms on paper, by the type of the block or the language of the fence. All others print as text. */
export const PRINT_FORMS: Readonly<Record<string, PrepareBlock>> = {
  mermaid: async ({ body }) => (await import('@quendal/diagrams/mermaid/picture')).mermaidPicture(body),
}

const printForm: PrepareBlock = (block) => ownValue(PRINT_FORMS, block.type)?.(block)
const CopyButtons = clientLazy(async () => (await import('@quendal/print/copy-buttons')).CopyButtons)

/** Members of the application's own record. */
export const APP: Partial<AppBindings> = {
  ...artifactHost,
  useMermaidPreferences,
  useSetMermaidPreferences,
  KindInstanceRender: KindValue,
  KindValueFrontDoor: KindValue,
  CopyButtons: (props) => <CopyButtons {...props} renderBlock={printForm} />,
}

export const CAPABILITIES: Partial<HostCapabilities> = {
  unifiedBlocks: true,
  FullLevel: Reply,
  useOpenSaveToTable,
  loadMermaid: async () => (await import('@quendal/diagrams/mermaid/engine')).loadMermaid(),
  loadMarkdownToCopyHtml: async () =>
    (await import('@quendal/print/export/formats/rich-html-engine')).loadMarkdownToCopyHtml(),
  // Without a boundary of its own: a canvas that is drawn first without its menu would be drawn anew with it.
  graphMenu: clientLazy(
    async () => (await import('@quendal/diagrams/graph-canvas/menus/graph-context-menu')).GraphContextMenu,
    { boundary: false, missing: ({ children }) => children },
  ),
}
