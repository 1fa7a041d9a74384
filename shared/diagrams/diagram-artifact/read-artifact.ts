import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { type ArtifactProps, resolveStreamingArtifactData } from '@quendal/rich-content/artifacts/data'
import {
  type DiagramSource,
  type DiagramSpec,
  diagramIn,
  normalizeDiagramSpec,
  parseDiagramSpec,
} from '@quendal/rich-content/figures/diagram-spec'

type Sources = Pick<ArtifactProps, 'serverData' | 'data' | 'raw' | 'isStreamActive'>

const isDiagramSource = (value: unknown): value is DiagramSource => isRecord(value) && Array.isArray(value.nodes)

/** The diagram that an artifact holds. Nothing while its text still arrives, or when it can't be read. */
export function diagramOfArtifact(sources: Sources): DiagramSpec | undefined {
  const diagram = diagramIn(resolveStreamingArtifactData(sources, parseDiagramSpec))
  return isDiagramSource(diagram) ? normalizeDiagramSpec(diagram) : undefined
}

interface OutlineEntry {
  readonly label: string
  readonly notes: readonly string[]
}

const filledTexts = (values: readonly unknown[]) => values.map((value) => stringOrEmpty(value).trim()).filter(Boolean)

/** What a diagram says in words, box by box; empty when it says no more than the drawing does. */
export function outlineOf({ nodes }: { readonly nodes?: unknown }): readonly OutlineEntry[] {
  const entries = (Array.isArray(nodes) ? nodes : []).filter(isRecord).map((node) => ({
    label: filledTexts([node.label, node.title, node.name])[0] ?? '',
    notes: filledTexts([node.description, node.details]),
  }))
  return entries.some(({ notes }) => notes.length > 0)
    ? entries.filter(({ label, notes }) => label || notes.length > 0)
    : []
}
