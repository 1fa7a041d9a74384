import { loadMermaid } from '@quendal/diagrams/mermaid/engine'
import { useMermaidPreferences, useSetMermaidPreferences } from '@quendal/diagrams/mermaid/preferences'

/** What a page registers so that diagrams draw, in the person's own style. */
export const MERMAID_HOST = { loadMermaid, app: { useMermaidPreferences, useSetMermaidPreferences } }
