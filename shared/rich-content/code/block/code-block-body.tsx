import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { GlobeGlyph } from '@quendal/icons/glyphs'
import { useIsMobile } from '@quendal/kit/media-query'
import { useThemeModeOrScope } from '@quendal/rich-content/blocks/app-bindings/theme'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { useRef } from 'react'
import { parseFenceMeta } from '../../source/fence-meta'
import { isWholeHtmlDocument } from '../../source/html-text/whole-document'
import { useHtmlPreview } from '../actions/html-page-rows'
import { useAiEditRows } from '../actions/use-ai-edit-rows'
import { useEditorWindow } from '../actions/use-editor-window'
import { useSharedCodeRows } from '../actions/use-shared-code-rows'
import type { CodeBlockProps } from '../code-block-props'
import { useCodeHeader } from '../code-options'
import { HighlightedCode } from '../highlighted-code/highlighted-code'
import { codeLanguageKey, editorFileExtension, editorLanguageOf } from '../languages/code-languages'
import { CodeBlockHeader } from './code-block-header'
import { CodeEditorSlot } from './code-editor-slot'
import { CompactCodeHeader } from './compact-code-header'
import { FloatingCodeBar, useIsInView } from './floating-code-bar'
import { useBlockView } from './use-block-view'
import { useCodeCopy } from './use-code-copy'
import { useCodeText } from './use-code-text'
import { viewRowsOf } from './view-rows'

const LINES_IN_FOLD = 3
const COMPACT_FONT_SIZE = 12

/** An editor is as high as its text, and never too small to write in. */
const editorHeight = (lineCount: number) => `${Math.max(400, lineCount * 20 + 100)}px`

export function CodeBlockBody(props: CodeBlockProps) {
  const { code, language = 'text', meta = '', fontSize = 12, wrapLines = true, allowEdit = true } = props
  const { onCodeChange, customBuiltinKeys, framing = 'card', headerLeftSlot, extraMenuItems = [], className } = props

  const fence = parseFenceMeta(meta)
  const { text, edit, reset } = useCodeText(code, onCodeChange)
  const view = useBlockView(text, wrapLines)
  const { lineCount, isFolded, isEditing } = view
  const { copied, copy } = useCodeCopy()
  const onCopy = () => void copy(text)
  const isPhone = useIsMobile()
  const mode = useThemeModeOrScope()
  const isCompact = useCodeHeader() === 'compact'
  const host = useBlockActions()

  const top = useRef<HTMLDivElement>(null)
  const body = useRef<HTMLDivElement>(null)
  const isTopInView = useIsInView(top)
  const isBodyInView = useIsInView(body)

  const htmlPreview = useHtmlPreview(text)
  const isPage = codeLanguageKey(language) === 'html' && isWholeHtmlDocument(text)
  const preview = isPage && htmlPreview.available ? htmlPreview : undefined
  const aiEdit = useEditorWindow({ code: text, language, onCodeChange: edit })
  const aiRows = useAiEditRows(allowEdit ? aiEdit : undefined, customBuiltinKeys)
  const { title, startLine } = fence
  const sharedRows = useSharedCodeRows({
    ...{ code: text, language, title, startLine, copy, preview },
    offersPublishing: preview !== undefined,
  })

  return (
    <div
      data-code-block=""
      className={cn(
        'overflow-clip rounded-group border border-border bg-card text-card-foreground',
        framing === 'card' && 'my-3',
        host.selected && 'ring-2 ring-ring',
        className,
      )}
    >
      {isCompact ? (
        <CompactCodeHeader language={language} isCopied={copied} onCopy={onCopy} />
      ) : (
        <CodeBlockHeader
          {...{ language, title, view, isPhone, allowEdit, copied, onCopy }}
          leftSlot={headerLeftSlot}
          hostActions={host.actions}
          menuItems={[...viewRowsOf(view, isPhone, reset), ...sharedRows, ...aiRows, ...extraMenuItems]}
        />
      )}
      {isBodyInView && !isTopInView && !isEditing && !isCompact && <FloatingCodeBar {...{ view, copied, onCopy }} />}
      <div ref={top} className="h-px" />
      <div ref={body} className="relative">
        {isEditing ? (
          <CodeEditorSlot
            language={editorLanguageOf(language)}
            fileExtension={editorFileExtension(language)}
            initialCode={text}
            onChange={edit}
            mode={mode}
            height={view.isFullScreen ? 'calc(100dvh - 10rem)' : editorHeight(lineCount)}
            showCopyButton={false}
            showFormatButton={false}
            showResetButton={false}
            showWordWrapToggle={false}
            showMinimapToggle={false}
            formatTrigger={view.formatRequests}
            controlledWordWrap={view.wraps ? 'on' : 'off'}
            controlledMinimap={view.hasMinimap}
          />
        ) : (
          <div className={cn(isFolded && 'max-h-[150px] overflow-hidden')}>
            <HighlightedCode
              code={text}
              language={language}
              mode={mode}
              showLineNumbers={props.showLineNumbers || fence.showLineNumbers}
              startLine={startLine}
              highlightLines={fence.highlightLines}
              wrapLines={view.wraps}
              fontSize={isCompact ? Math.min(fontSize, COMPACT_FONT_SIZE) : fontSize}
            />
          </div>
        )}
        {isFolded && (
          <button
            type="button"
            onClick={view.toggleFold}
            className="absolute inset-x-0 bottom-0 flex h-24 items-end justify-center bg-linear-to-t from-card via-card/90 to-transparent pb-2 text-footnote outline-none focus-visible:ring-2 focus-visible:ring-ring focus-visible:ring-inset"
          >
            Click to expand {lineCount - LINES_IN_FOLD} more lines
          </button>
        )}
        {preview && !isFolded && !isEditing && (
          <Button
            variant="primary"
            icon={<GlobeGlyph />}
            title={preview.disabledReason ?? 'Open HTML Preview in Canvas'}
            disabled={preview.disabledReason !== undefined}
            onClick={preview.open}
            className="absolute right-3 bottom-3"
          >
            Preview
          </Button>
        )}
      </div>
    </div>
  )
}
