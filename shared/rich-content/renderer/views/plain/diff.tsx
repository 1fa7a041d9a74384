/*
 * Draws changes as code in the diff language, read-only in both blocks. One gets its diff text
 * ready-made, and the other builds it from a pair of texts.
 */
import { textFieldOf } from '@quendal/kit/unknown-value'
import { CodeBlockWithContextAttach } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import type { BlockViewProps } from '../../view-props'

export const StreamingDiffBlock = ({ content, isStreamActive }: BlockViewProps['StreamingDiffBlock']) => (
  <CodeBlockWithContextAttach code={content} language="diff" allowEdit={false} isStreamActive={isStreamActive} />
)

/**
 * Splitting the empty text would give one empty line and so a lone mark, hence the early empty
 * list.
 */
const marked = (text: string, mark: string) => (text === '' ? [] : text.split('\n').map((line) => `${mark}${line}`))

/** What an agent wants to put in the place of what, as the lines that go and come. */
export function SearchReplaceBlock(props: BlockViewProps['SearchReplaceBlock']) {
  const { serverData, content = '', language, isStreamActive } = props
  const [search, replace] = [textFieldOf(serverData, 'search'), textFieldOf(serverData, 'replace')]
  const lines = [...marked(search, '-'), ...marked(replace, '+')]
  // Search "a\nb" with replace "c" gives -a, -b, +c. With both empty, the content is shown in its
  // own language.
  const isChange = lines.length > 0
  return (
    <CodeBlockWithContextAttach
      code={isChange ? lines.join('\n') : content}
      language={isChange ? 'diff' : language}
      allowEdit={false}
      isStreamActive={isStreamActive}
    />
  )
}
