/*
 * Draws a tool that shortens JSON, with an input editor, a list of fields and an editable result,
 * side by side or one at a time. A single `useShrinker` call holds the text, the rules and the
 * result, and the panes get its return value as `tool`, so switching the layout or the tab loses
 * none of that. A jump runs from the fields pane through `useJump`, which finds the path's offset
 * in the result, to the ref of the output editor, which selects the text. When something changes,
 * `useSurfaceState` sends the owner a snapshot.
 */
import { cn } from '@quendal/design-system/cn'
import { useCopyFlash } from '@quendal/design-system/copy-flash'
import {
  CheckGlyph,
  CircleAlertGlyph,
  CopyGlyph,
  FileBracesGlyph,
  PanelLeftGlyph,
  Rows3Glyph,
  SearchGlyph,
} from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { type ReactNode, type RefObject, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { CodeField, type CodeFieldHandle } from '../code-field'
import { JsonSubbar, SubbarButton, SubbarDivider } from '../viewer/bars'
import { JsonDocument } from '../viewer/document'
import { copyFromJsonViewer } from '../viewer/host'
import { runInSlices } from '../viewer/run-in-slices'
import { JsonErrorMenuSlot } from '../viewer/slots'
import { AutoSliceControls, AutoTruncateControls, DepthControls, ShrinkToolbar } from './automatic-controls'
import { ControlBar } from './controls'
import { FIRST_VIEW } from './fields-in-view'
import { FieldsPane } from './fields-pane'
import { fieldOffsetInOutput } from './paths'
import type { TruncatorDefaults } from './shrink-settings'
import { type Shrinker, useShrinker } from './use-shrinker'

type Tab = 'input' | 'fields' | 'output'

/** What the tool tells about itself. */
export interface TruncatorSurfaceState {
  readonly inputText: string
  readonly outputText: string
  readonly parseError: string | null
  readonly settings: {
    readonly autoTruncate: boolean
    readonly autoThreshold: number
    readonly leadChars: number
    readonly tailChars: number
    readonly autoArrays: boolean
    readonly arrayKeepN: number
    /**
     * Null where the tool itself has undefined, so the key is still there when the state is
     * written as JSON.
     */
    readonly maxDepth: number | null
  }
  /** The largest fields. */
  readonly longFields: readonly { readonly path: string; readonly type: string; readonly size: number }[]
}

export interface JsonTruncatorProps extends TruncatorDefaults {
  /** JSON to begin with. */
  initialValue?: string
  /** One pane at a time. */
  tabbed?: boolean
  /**
   * Used for the first draw only, and only if `initialValue` holds more than white space;
   * otherwise the input tab opens.
   */
  defaultTab?: Tab
  allowLayoutToggle?: boolean
  onSurfaceState?(state: TruncatorSurfaceState): void
  className?: string
}

/**
 * Caps what the owner is told: of 35 fields the first 20 go out, in the order of `source.fields`.
 */
const LONG_FIELDS_TOLD = 20

function useSurfaceState(tool: Shrinker, onSurfaceState: JsonTruncatorProps['onSurfaceState']): void {
  const { input, result, parseError, settings, source } = tool
  // The effect below fires on the identity of this object, so it is rebuilt only when one of the
  // five values changes. `settings` must therefore keep its identity between draws, which
  // `useShrinker` ensures with a memo of its own.
  const state = useMemo<TruncatorSurfaceState>(
    () => ({
      inputText: input,
      outputText: result,
      parseError: parseError ?? null,
      settings: { ...settings, maxDepth: settings.maxDepth ?? null },
      longFields: (source?.fields ?? [])
        .slice(0, LONG_FIELDS_TOLD)
        .map(({ pathStr, type, charCount }) => ({ path: pathStr, type, size: charCount })),
    }),
    [input, result, parseError, settings, source],
  )
  // Calls the owner's callback as it is at that moment, so a new inline function at each draw
  // neither sends the state again nor leaves an old one in use.
  const tell = useEffectEvent(() => onSurfaceState?.(state))
  // Not after each draw: an owner that keeps the state would draw without end.
  // biome-ignore lint/correctness/useExhaustiveDependencies: told when the state changes.
  useEffect(() => tell(), [state])
}

/** Finds a field in the result, whose text is read once, and not at all before somebody asks. */
function useJump(result: string, select: (from: number, to: number) => void): (path: readonly string[]) => void {
  const document = useMemo(() => new JsonDocument(result), [result])
  const stop = useRef<() => void>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a place in one text is none in the next.
  useEffect(() => () => stop.current?.(), [document])
  return (path) => {
    // Without this, a slow search for an earlier field could end after a newer one and move the
    // selection back.
    stop.current?.()
    stop.current = runInSlices(document.readInSlices(), () => {
      // A negative offset selects nothing. Otherwise the end is held within the text: from 100 in
      // a result of 120 characters, the selection runs to 120, not 150.
      const from = fieldOffsetInOutput(document.json, path)
      if (from >= 0) select(from, Math.min(from + SELECTED_CHARS, result.length))
    })
  }
}

/** Makes JSON small enough for an AI: long texts are cut, long lists keep their first items, parts are left out. */
export function JsonTruncator(props: JsonTruncatorProps) {
  const { initialValue = '', defaultTab = 'input', allowLayoutToggle = false } = props
  const tool = useShrinker(initialValue, props)
  useSurfaceState(tool, props.onSurfaceState)
  // The prop counts only at mount; from then on the toggle decides.
  const [isTabbed, setTabbed] = useState(props.tabbed ?? false)
  const [tab, setTab] = useState<Tab>(initialValue.trim() === '' ? 'input' : defaultTab)
  // Kept here rather than in the pane because the tabbed layout unmounts `FieldsPane` when another
  // tab shows, and the view would start over.
  const [view, setView] = useState(FIRST_VIEW)
  const [hasJumped, setJumped] = useState(false)
  const output = useRef<CodeFieldHandle>(null)

  // In tabs the output editor is mounted only on its own tab. With an empty ref the callback ends
  // before `setJumped`, so a jump that selected nothing doesn't set the note.
  const jumpTo = useJump(tool.result, (from, to) => {
    if (!output.current) return
    setJumped(true)
    output.current.select(from, to)
  })

  // All three elements are made at each draw, but only those placed in the tree below are mounted.
  // In tabs the controls stand in the shared bar, so the input pane goes without its own.
  const panes: Record<Tab, ReactNode> = {
    input: <InputPane tool={tool} hasControls={!isTabbed} />,
    fields: <FieldsPane tool={tool} view={view} onView={setView} onJump={jumpTo} />,
    output: <OutputPane tool={tool} field={output} hasJumped={hasJumped} onEdit={() => setJumped(false)} />,
  }
  // False when the owner does not allow the switch. The column layout turns that into undefined,
  // because `JsonSubbar` draws its end part for anything else, even false.
  const layoutToggle = allowLayoutToggle && (
    <SubbarButton
      icon={isTabbed ? <PanelLeftGlyph /> : <Rows3Glyph />}
      title={isTabbed ? 'Switch to column layout' : 'Switch to tabbed layout'}
      onClick={() => setTabbed(!isTabbed)}
    >
      {isTabbed ? 'Columns' : 'Tabs'}
    </SubbarButton>
  )
  // The three columns share the width as 30, 38 and 32, so about 300, 380 and 320 pixels of 1000.
  // Once their smallest widths no longer fit, the row scrolls sideways.
  return (
    // Where large text leaves no room below the bars, the whole tool scrolls.
    <div className={cn('flex h-full min-h-0 min-w-0 flex-col overflow-y-auto', props.className)}>
      {isTabbed ? (
        <>
          <ControlBar>
            <ShrinkToolbar tool={tool} />
            <SubbarDivider />
            {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for a form. */}
            <span role="group" aria-label="View" className="flex max-w-full flex-wrap">
              {TABS.map(({ id, label }) => (
                <SubbarButton key={id} active={tab === id} onClick={() => setTab(id)}>
                  {label}
                </SubbarButton>
              ))}
            </span>
            {layoutToggle && (
              <>
                <SubbarDivider />
                {layoutToggle}
              </>
            )}
          </ControlBar>
          <div className="flex min-h-60 flex-1">{panes[tab]}</div>
        </>
      ) : (
        <>
          <JsonSubbar end={layoutToggle || undefined}>
            <FileBracesGlyph className="size-3" />
            <span className="px-1">JSON Data Truncator</span>
          </JsonSubbar>
          <div className="flex min-h-80 flex-1 divide-x divide-border overflow-x-auto">
            <div className="flex min-w-64 flex-[30]">{panes.input}</div>
            <div className="flex min-w-72 flex-[38]">{panes.fields}</div>
            <div className="flex min-w-64 flex-[32]">{panes.output}</div>
          </div>
        </>
      )}
    </div>
  )
}

const SELECTED_CHARS = 50

/**
 * The order is that of the buttons. `as const` keeps each id a literal, so that `setTab` accepts
 * it as a `Tab`.
 */
const TABS = [
  { id: 'input', label: 'Input' },
  { id: 'fields', label: 'Fields' },
  { id: 'output', label: 'Output' },
] as const

const PANE_CLASS = 'flex min-h-0 min-w-0 flex-1 flex-col bg-background'

/**
 * Shows the parse error in a row of its own below the editor, which therefore gets a null `error`.
 * The counts need a source, which is undefined during an error, and a value that isn't falsy.
 */
function InputPane({ tool, hasControls }: { tool: Shrinker; hasControls: boolean }) {
  const { input, parseError, source } = tool
  return (
    <div className={PANE_CLASS}>
      <JsonSubbar end={input !== '' && <SubbarButton onClick={() => tool.setInput('')}>clear</SubbarButton>}>
        <span className="px-1">Input JSON</span>
      </JsonSubbar>
      {hasControls && (
        <>
          <ControlBar>
            <AutoTruncateControls tool={tool} />
          </ControlBar>
          <ControlBar>
            <AutoSliceControls tool={tool} />
          </ControlBar>
          <ControlBar>
            <DepthControls tool={tool} />
          </ControlBar>
        </>
      )}
      <CodeField
        bare
        fill
        language="json"
        tabIndents={false}
        ariaLabel="Input JSON"
        placeholder="Paste JSON here to shorten long text and lists"
        value={input}
        onChange={tool.setInput}
        error={null}
      />
      {parseError !== undefined && (
        <div role="status" className="flex items-center gap-1.5 px-2 py-1 text-destructive-ink text-footnote">
          <CircleAlertGlyph className="size-3 shrink-0" />
          <span className="truncate" title={parseError}>
            {parseError}
          </span>
          <JsonErrorMenuSlot error={parseError} />
        </div>
      )}
      {source && Boolean(source.document.value) && (
        <div className="flex gap-3 border-border border-t px-2 py-1 text-footnote text-muted-foreground tabular-nums">
          <span>{`${formatCount(source.length)} chars`}</span>
          <span>{`${formatCount(source.fields.length)} fields`}</span>
        </div>
      )}
    </div>
  )
}

interface OutputPaneProps {
  tool: Shrinker
  field: RefObject<CodeFieldHandle | null>
  hasJumped: boolean
  onEdit(): void
}

function OutputPane({ tool, field, hasJumped, onEdit }: OutputPaneProps) {
  const { result, source, saving, isHandEdited, isBusy } = tool
  const { copied, flash } = useCopyFlash()
  // The check mark shows only if the copy reports success.
  const copy = async () => {
    if (await copyFromJsonViewer(result, undefined, { manualTitle: 'Copy the truncated JSON' })) flash()
  }
  return (
    <div className={PANE_CLASS}>
      <JsonSubbar
        end={
          <SubbarButton
            aria-label={copied ? 'Copied' : 'Copy output'}
            title="Copy output"
            icon={copied ? <CheckGlyph /> : <CopyGlyph />}
            disabled={result === '' || isBusy}
            onClick={copy}
          >
            {copied && 'Copied'}
          </SubbarButton>
        }
      >
        <span className="px-1">Result</span>
        {source && Boolean(source.document.value) && (
          <span className="px-1 tabular-nums">{`${formatCount(result.length)} chars`}</span>
        )}
        {saving > 0 && <span className="text-success-ink tabular-nums">{`−${saving}%`}</span>}
        {isBusy && <span className="px-1 text-muted-foreground">working…</span>}
        {isHandEdited && <span className="px-1 text-warning-ink">manually edited</span>}
        {hasJumped && (
          <span className="flex items-center gap-1 px-1">
            <SearchGlyph className="size-3" /> jumped to field
          </span>
        )}
      </JsonSubbar>
      <CodeField
        ref={field}
        bare
        fill
        language="json"
        tabIndents={false}
        ariaLabel="Result"
        placeholder="Result will appear here…"
        value={result}
        onChange={(text) => {
          // Stores the text as a hand edit, which `useShrinker` puts before what the rules make.
          tool.editResult(text)
          // The note is dropped because the marked place may have moved with the edit.
          onEdit()
        }}
        error={null}
      />
    </div>
  )
}

export default JsonTruncator
