// Loaded by itself, once the first text is drawn.

import { useEffect, useMemo, useSyncExternalStore } from 'react'
import { useSyntaxOptions } from '../contexts/syntax-options'
import { enginesKey, onEnginesChange } from '../late-engines/engines-key'
import { loadMathEngineWithFonts, sourceMayHaveMath } from '../late-engines/math/math-engine'
import { OWN_ELEMENTS } from '../syntax/own-elements'
import { urlTransformFor } from './address-rules'
import { useDocumentNumbering } from './document-numbering'
import type { MarkdownComponents } from './element-components'
import { MarkdownRenderer } from './markdown-renderer'
import { prepareSource } from './prepare-source'
import { pipelineFor } from './presets'

export interface MarkdownCoreImplProps {
  /** The text. */
  children: string
  /** `gfm` unless given. */
  preset?: string
  /** They win over the pipeline's own. */
  components?: MarkdownComponents
}

const noEngines = () => '---'

export default function MarkdownCoreImpl({ children, preset = 'gfm', components }: MarkdownCoreImplProps) {
  const syntax = useSyntaxOptions()
  const pipeline = pipelineFor(preset, syntax, useDocumentNumbering())
  const engines = useSyncExternalStore(onEnginesChange, enginesKey, noEngines)
  const source = useMemo(() => prepareSource(children, pipeline), [children, pipeline])
  const allComponents = useMemo(() => ({ ...OWN_ELEMENTS, ...components }), [components])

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
