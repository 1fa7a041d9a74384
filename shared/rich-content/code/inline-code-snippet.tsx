/*
 * Draws a short code in a box with a copy button and a menu, or hands its value to a kind gate
 * when the code is JSON of a live kind. `InlineCodeSnippet` makes that choice and passes the
 * finished box to the gate as its child. `SnippetBox` then decides between coloured code, plain
 * text and chips for variables. It also owns the copy function and the registry's rows, which it
 * passes down to the menu.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { CheckGlyph, CopyGlyph } from '@quendal/icons/glyphs'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { ownValue } from '@quendal/kit/own-value'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { useThemeModeOrScope } from '@quendal/rich-content/blocks/app-bindings/theme'
import { BLOCK_TYPE_LABEL_ATTR } from '@quendal/rich-content/blocks/header/type-label'
import { BlockMenuSlot } from '@quendal/rich-content/blocks/menu/block-menu-button'
import { useExplicitKindSource, useUnifiedBlocks } from '@quendal/rich-content/contexts'
import { isJsonFenceLanguage, stripLeadingComments } from '@quendal/rich-content/kind-json/kind-signals'
import { hasTemplateVariables, splitVariableChips, useVariableDefinitions } from '@quendal/rich-content/variables'
import { Suspense } from 'react'
import { isPublishableHtml, useHtmlPreview } from './actions/html-page-rows'
import { useAiEditRows } from './actions/use-ai-edit-rows'
import { useEditorWindow } from './actions/use-editor-window'
import { useSharedCodeRows } from './actions/use-shared-code-rows'
import { useCodeBlockRegistryRows } from './answer-tools/use-registry-rows'
import { CodeMenu } from './block/code-menu'
import { useCodeCopy } from './block/use-code-copy'
import { HighlightedCode } from './highlighted-code/highlighted-code'
import { useLiveKind } from './use-live-kind'

/**
 * The gate is loaded only once a snippet has a value for it; the skeleton stands in until then.
 */
const SnippetKindGate = lazyWithRecovery(() => import('./snippet-kind-gate'))

interface InlineCodeSnippetProps {
  code: string
  language?: string
  className?: string
  /** Draws variables as chips also where the prompt around declares none. */
  renderVariables?: boolean
  isStreamActive?: boolean
  showSource?: boolean
}

/** A line or two of code, in a light box. */
export function InlineCodeSnippet(props: InlineCodeSnippetProps) {
  const { code, language, isStreamActive = false, showSource = false } = props
  // The hook has to stay left of `||`: behind `showSource` it would be skipped in some renders,
  // and React needs the same hooks each time.
  const isSourceWanted = useExplicitKindSource() || showSource
  // Comments before the value would keep it from being read as JSON: `// saved\n{"a":1}` becomes
  // `{"a":1}`. Code in other languages goes on unchanged, since there such a line is part of it.
  const kindCode = isJsonFenceLanguage(language) ? stripLeadingComments(code.trimStart()).trim() : code
  const value = useLiveKind(kindCode, language, !isSourceWanted && !isStreamActive)
  // This return comes after the hooks, so that their order holds when an empty snippet is filled
  // later.
  if (code === '') return null
  // The box counts as explicit source when the source was asked for, and also when the language
  // isn't JSON.
  const snippet = <SnippetBox {...props} isExplicit={isSourceWanted || !isJsonFenceLanguage(language)} />
  if (value === undefined) return snippet
  return (
    <Suspense fallback={<Skeleton role="status" aria-label="Loading" height="sm" />}>
      <SnippetKindGate value={value}>{snippet}</SnippetKindGate>
    </Suspense>
  )
}

const LANGUAGE_TINTS: Readonly<Record<string, string>> = {
  json: 'text-success-ink',
  yaml: 'text-destructive-ink',
  yml: 'text-destructive-ink',
  xml: 'text-warning-ink',
  html: 'text-warning-ink',
  css: 'text-info-ink',
  python: 'text-info-ink',
  javascript: 'text-warning-ink',
  typescript: 'text-info-ink',
  bash: 'text-success-ink',
  shell: 'text-success-ink',
  sql: 'text-info-ink',
  rust: 'text-warning-ink',
  go: 'text-info-ink',
  toml: 'text-destructive-ink',
  csv: 'text-success-ink',
}

/**
 * In rem, equal to `py-2` and `px-3` of the plain box below, so the code keeps its place whether
 * it is coloured or not.
 */
const PADDING = { y: 0.5, x: 0.75 }

function SnippetBox({
  code,
  language,
  className,
  renderVariables = false,
  isExplicit,
}: InlineCodeSnippetProps & { isExplicit: boolean }) {
  const mode = useThemeModeOrScope()
  const { copied, copy } = useCodeCopy()
  // The rows go into the menu, while their panel is drawn after the box, outside its clipped
  // edges.
  const { items, panel } = useCodeBlockRegistryRows(code, language ?? '')
  const hasDefinitions = Array.isArray(useVariableDefinitions())
  const showsChips = (renderVariables || hasDefinitions) && hasTemplateVariables(code)
  // For `Dear {{name}}` in `text`, `renderVariables` gives chips on plain text. If only the prompt
  // around has definitions, the code stays coloured and `HighlightedCode` marks the variable
  // itself. Without a language there are no colours, so definitions alone lead to chips too.
  const isColoured = Boolean(language) && !(renderVariables && showsChips)
  return (
    <>
      <div
        data-code-snippet=""
        data-kind-source={isExplicit ? 'explicit' : undefined}
        className={cn('my-2 overflow-clip rounded-group border border-border bg-card text-card-foreground', className)}
      >
        <div data-code-snippet-header="" data-block-header="" className="flex items-center gap-0.5 pr-1 pl-3">
          <span
            {...{ [BLOCK_TYPE_LABEL_ATTR]: '' }}
            data-content-chrome=""
            className={cn(
              'min-w-0 flex-1 truncate font-mono text-footnote',
              ownValue(LANGUAGE_TINTS, language) ?? 'text-muted-foreground',
            )}
          >
            {language || 'code'}
          </span>
          <Button
            variant="quiet"
            icon={copied ? <CheckGlyph /> : <CopyGlyph />}
            aria-label="Copy code"
            onClick={() => void copy(code)}
          />
          <SnippetActionsMenu code={code} language={language} copy={copy} extraItems={items} />
          <BlockMenuSlot />
        </div>
        {isColoured ? (
          // On the ground that the colours are made for: on a dark card some can't be read.
          <HighlightedCode code={code} language={language} mode={mode} padding={PADDING} fontSize={14} />
        ) : (
          <div className="whitespace-pre-wrap px-3 py-2 font-mono text-body wrap-anywhere">
            {showsChips ? splitVariableChips(code) : code}
          </div>
        )}
      </div>
      {panel}
    </>
  )
}

interface SnippetActionsMenuProps {
  code: string
  language: string | undefined
  /**
   * The same function that the copy button calls.
   */
  copy(text: string): unknown
  extraItems: readonly MenuItem[]
}

function SnippetActionsMenu({ code, language, copy, extraItems }: SnippetActionsMenuProps) {
  const htmlPreview = useHtmlPreview(code)
  const isPage = isPublishableHtml(language, code)
  // A preview needs both a page and an available preview; publishing, below, is offered for a page
  // even when there is no preview.
  const preview = isPage && htmlPreview.available ? htmlPreview : undefined
  const rows = useSharedCodeRows({ code, language, copy, preview, offersPublishing: isPage })
  const aiEdit = useEditorWindow({ code, language })
  // Both hooks run in every render, as React requires. Outside unified blocks the second gets
  // `undefined` in place of the editor window.
  const aiRows = useAiEditRows(useUnifiedBlocks() ? aiEdit : undefined)
  return <CodeMenu label="More code actions" items={[...rows, ...aiRows, ...extraItems]} />
}
