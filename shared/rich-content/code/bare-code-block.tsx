import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { useCodeBlockRegistryRows } from './answer-tools/use-registry-rows'
import { CodeBlock } from './code-block'
import type { CodeBlockProps } from './code-block-props'

export { codeBlockRegistryMenuItems } from './answer-tools/menu-items'

/** A code block with the "Answer tools" in its menu. */
export default function BareCodeBlock(props: CodeBlockProps) {
  const { items, panel } = useCodeBlockRegistryRows(stringOrEmpty(props.code), stringOrEmpty(props.language))
  return (
    <>
      <CodeBlock {...props} extraMenuItems={items} />
      {panel}
    </>
  )
}
