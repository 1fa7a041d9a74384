// Loaded by itself, once the first text is drawn.

import { useSyntaxOptions } from '@quendal/rich-content/contexts/syntax-options'
import { useEffect, useMemo, useSyncExternalStore } from 'react'
import { urlTransformFor } from './address-rules'
import { useDocumentNumbering } from './document-numbering'
import type { MarkdownComponents } from './element-components'
import { enginesKey, onEnginesChange } from './late-engines/engines-key'
import { loadMathEngineWithFonts, sourceMayHaveMath } from './late-engines/math/math-engine'
import { MarkdownRenderer } from './markdown-renderer'
import { prepareSource } from './prepare-source'
import { pipelineFor } from './presets'
import { ProseAnchor } from './prose/links/prose-anchor'
import { Picture } from './prose/picture'
import { OWN_ELEMENTS } from './syntax/own-elements'

export interface MarkdownCoreImplProps {
  children: string
  /** `gfm` unless given. */
  preset?: string
  /** They win over the pipeline's own. */
  components?: MarkdownComponents
}

/**
 * Whoever draws elements of their own may name no pictures and links. A plain picture would tell its site of the reader at once.
 */
const ELEMENTS: MarkdownComponents = { ...OWN_ELEMENTS, a: ProseAnchor, img: Picture }

const noEngines = () => '---'

export default function MarkdownCoreImpl({ children, preset = 'gfm', components }: MarkdownCoreImplProps) {
  const syntax = useSyntaxOptions()
  const pipeline = pipelineFor(preset, syntax, useDocumentNumbering())
  const engines = useSyncExternalStore(onEnginesChange, enginesKey, noEngines)
  const source = useMemo(() => prepareSource(children, pipeline), [children, pipeline])
  const allComponents = useMemo(() => ({ ...ELEMENTS, ...components }), [components])

  const needsMath = pipeline.hasMath && sourceMayHaveMath(source)
  useEffect(() => {
    // Without the typesetter formulas stay as they are written, until another text asks for it.
    if (needsMath) loadMathEngineWithFonts().catch(() => {})
  }, [needsMath])

  return (
    <MarkdownRenderer
      source={source}
      engines={engines}
      markdownSteps={pipeline.markdownSteps}
      htmlSteps={pipeline.htmlSteps}
      components={allComponents}
      refusedLinksAsSource={syntax.personWords}
      urlTransform={urlTransformFor(syntax)}
    />
  )
}
