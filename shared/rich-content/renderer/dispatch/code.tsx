/*
 * Chooses how a code block is drawn, by its fence's language, its meta and its text. Blank text
 * draws nothing, and a diff that looks like one goes to the diff view. Unless the block is literal
 * code, drawByMeaning then looks for a richer view; undefined from it means that none was found,
 * and the block ends as a snippet or in the full view. Choices by text mostly read textOfView,
 * while what is shown comes from block.content, so an edit changes the text without swapping the
 * view.
 */
import { isStructuredAnswerBlock, parseKindlessAnswer } from '@quendal/content-ir/kindless-answers'
import { codeAsItRuns } from '@quendal/kit/code-as-it-runs'
import { clientLazy } from '@quendal/kit/lazy'
import { ownValue } from '@quendal/kit/own-value'
import { stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { FENCE_META_KEY } from '@quendal/rich-content/fence-meta'
import { looksLikeJsonText } from '@quendal/rich-content/prose/json-fence'
import { isLiteralCode } from '@quendal/rich-content/renderer/kind-gate/kind-json'
import type { ReactNode } from 'react'
import { PlainCode } from '../../blocks/plain-faces/plain-code'
import { drawView } from '../views/by-name'
import { delimiterOf, looksLikeDiff, sniffCode, withoutBlankLines } from './code-texts'
import type { DispatchContext, DrawBlock } from './context'
import { StructuredLoadingFrame } from './structured-loading-frame'

const KindlessAnswer = clientLazy(() => import('../views/structured/kindless-structured-block'), {
  loading: StructuredLoadingFrame,
  missing: ({ content }) => <PlainCode code={content} />,
})

const CodeSnippet = clientLazy(
  async () => (await import('@quendal/rich-content/code/inline-code-snippet')).InlineCodeSnippet,
  {
    placeholder: PlainCode,
    missing: PlainCode,
  },
)

const FONT_SIZE_PX = 16
const MOST_SNIPPET_LINES = 2
/** From so many characters on, code has the full view. */
const SNIPPET_END = 120

/**
 * The metadata comes first; an empty text there counts as none, so serverData is asked next. An
 * empty result means that the fence has no meta.
 */
const metaOf = ({ metadata, serverData }: DispatchContext['block']): string =>
  textFieldOf(metadata, FENCE_META_KEY) || textFieldOf(serverData, FENCE_META_KEY)

function fullView(context: DispatchContext): ReactNode {
  const { block, isStreamActive, textOfView, onCodeChange, conversationId, messageId } = context
  // Both functions come from one call on textOfView, so the text that the editor shows and the
  // text that it writes back are fitted to the same surroundings. Handing on the changed text
  // without withAround would break that pairing.
  const { inside, withAround } = withoutBlankLines(textOfView)
  return drawView('CodeBlock', {
    ...{ code: codeAsItRuns(inside(stringOrEmpty(block.content))), isStreamActive, conversationId, messageId },
    language: block.language || 'markdown',
    meta: metaOf(block) || undefined,
    fontSize: FONT_SIZE_PX,
    allowEdit: onCodeChange !== undefined,
    onCodeChange: onCodeChange && ((changed) => onCodeChange(withAround(changed))),
  })
}

const editableText = ({ block, isStreamActive, onCodeChange }: DispatchContext) => ({
  content: stringOrEmpty(block.content),
  isStreamActive,
  onCodeChange,
})

function drawPage(context: DispatchContext): ReactNode {
  const { block, isStreamActive, canPublishPages, conversationId, messageId, onCodeChange } = context
  if (!canPublishPages) return fullView(context)
  // A page counts as complete when neither the message nor this block is streaming. An empty
  // artifactId is passed as undefined.
  return drawView('HtmlPageFence', {
    html: stringOrEmpty(block.content),
    isComplete: !isStreamActive && block.isStreamingBlock !== true,
    artifactId: textFieldOf(block.metadata, 'artifactId') || undefined,
    ...{ conversationId, messageId, onCodeChange },
  })
}

const drawYaml: DrawBlock = (context) => drawView('YamlBlock', editableText(context))
const drawXml: DrawBlock = (context) => drawView('XmlBlock', editableText(context))
const drawToml: DrawBlock = (context) => drawView('TomlBlock', editableText(context))
export const drawJson: DrawBlock = (context) => drawView('JsonBlock', editableText(context))
const drawMarkdown: DrawBlock = (context) => drawView('MarkdownPreviewBlock', editableText(context))
/**
 * The delimiter is read from the present content and not from textOfView, so it follows an edit.
 */
const drawCsv: DrawBlock = (context) => {
  const text = editableText(context)
  return drawView('CsvBlock', { ...text, delimiter: delimiterOf(text.content) })
}
const drawTsv: DrawBlock = (context) => drawView('CsvBlock', { ...editableText(context), delimiter: '\t' })

/**
 * Keys must be in lower case, since drawByMeaning lowers the language before it looks here.
 */
const LANGUAGES: Readonly<Record<string, DrawBlock>> = {
  yaml: drawYaml,
  yml: drawYaml,
  xml: drawXml,
  svg: drawXml,
  html: drawPage,
  jsx: fullView,
  tsx: fullView,
  react: fullView,
  csv: drawCsv,
  tsv: drawTsv,
  toml: drawToml,
  json: drawJson,
  jsonc: drawJson,
  json5: drawJson,
  markdown: drawMarkdown,
  md: drawMarkdown,
  mdx: drawMarkdown,
}

/** Somebody who names a file or marks lines wants to show the source. */
const SHOWN_AS_CODE_WITH_META = ['yaml', 'yml', 'toml', 'csv', 'tsv', 'xml']

/**
 * The order decides: a settled structured answer, then what sniffCode finds, then the language
 * table, then JSON without a language. A find of csv is drawn as a table even when the fence has
 * meta, because hasMeta is looked at only for the language table.
 */
function drawByMeaning(context: DispatchContext, code: string, hasMeta: boolean): ReactNode | undefined {
  const { block, textOfView, outputSchema, isStreamActive, conversationId, messageId, renderBasicMarkdown } = context
  const language = (block.language ?? '').toLowerCase()
  const isSettled = !isStreamActive && block.isStreamingBlock !== true
  if (
    language === 'json' &&
    isSettled &&
    isStructuredAnswerBlock({ ...block, outputSchema }) &&
    parseKindlessAnswer(code)
  ) {
    return <KindlessAnswer content={code} conversationId={conversationId} messageId={messageId} />
  }
  // Here the block's own flag outranks the message's. With isStreamingBlock false in a message
  // that still streams, sniffCode is told false, though isSettled above is false too.
  const found = sniffCode(textOfView, language, block.isStreamingBlock ?? isStreamActive)
  if (found === 'math') return renderBasicMarkdown(code.trim())
  if (found === 'csv') return drawCsv(context)
  const draw = ownValue(LANGUAGES, language)
  // With meta, yaml gives undefined here and ends in the full view; json, html and svg aren't on
  // the list and keep their own views.
  if (draw && !(hasMeta && SHOWN_AS_CODE_WITH_META.includes(language))) return draw(context)
  return language === '' && looksLikeJsonText(textOfView) ? drawJson(context) : undefined
}

/** Code by the language of its fence, and by its text where that says more. */
export function drawCode(context: DispatchContext): ReactNode {
  const { block, isStreamActive, textOfView } = context
  const code = stringOrEmpty(block.content)
  const shown = textOfView.trim()
  if (shown === '') return null
  // Tested before isLiteralCode, so literal code can be drawn as a diff too.
  if (block.language === 'diff' && looksLikeDiff(textOfView)) {
    return drawView('StreamingDiffBlock', { content: code, language: 'diff', isStreamActive })
  }
  const hasMeta = metaOf(block) !== ''
  const drawn = isLiteralCode(block) ? undefined : drawByMeaning(context, code, hasMeta)
  // Compared with undefined on purpose of meaning: null from a drawer is an answer and stands.
  if (drawn !== undefined) return drawn
  // Counted on the trimmed text: one line of 119 characters is short, one of 120 isn't, and
  // neither are three lines of five characters. Meta leads to the full view at any length, as the
  // snippet isn't given it.
  const isShort = shown.split('\n').length <= MOST_SNIPPET_LINES && shown.length < SNIPPET_END
  if (!isShort || hasMeta) return fullView(context)
  const snippet = codeAsItRuns(withoutBlankLines(code).code)
  return <CodeSnippet code={snippet} language={block.language} isStreamActive={isStreamActive} />
}
