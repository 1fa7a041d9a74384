/*
 * Defines the built-in rows for a code block: open in the editor, save to Scratch, run, chart, and
 * save to a table. Each pairs a visible check with a run function; they read the block from the
 * context's metadata and, for the first three, the doors from the host at the moment of the call.
 * The rows reach the registry through registerCodeBlockActions, which the menu calls before it
 * lists them. Running is handed on to runCodeBlock; the rest goes through a door or a callback of
 * the block.
 */
import { ChartColumnGlyph, ExternalLinkGlyph, FileCodeGlyph, PlayGlyph, TableGlyph } from '@quendal/icons/glyphs'
import { toast } from '@quendal/kit/notify'
import { ownValue } from '@quendal/kit/own-value'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { isChartable, parseDelimitedTable } from '@quendal/rich-content/figures/table-chart'
import { type CodeBlockEntry, codeBlockOf } from './code-block-entry'
import { readCodeBlockDoors, runnerCommand, sandboxFor } from './doors'
import {
  getRichDocumentAction,
  type RichDocumentAction,
  type RichDocumentActionContext,
  registerOwnedRichDocumentAction,
} from './registry'
import { runCodeBlock } from './run-code-block'

const EXTENSIONS: Readonly<Record<string, string>> = {
  typescript: 'ts',
  ts: 'ts',
  tsx: 'tsx',
  javascript: 'js',
  js: 'js',
  jsx: 'jsx',
  python: 'py',
  py: 'py',
  bash: 'sh',
  shell: 'sh',
  sh: 'sh',
  json: 'json',
  html: 'html',
  css: 'css',
  sql: 'sql',
  markdown: 'md',
  yaml: 'yml',
  go: 'go',
  rust: 'rs',
  java: 'java',
  csharp: 'cs',
  cpp: 'cpp',
  c: 'c',
  ruby: 'rb',
  php: 'php',
  swift: 'swift',
  kotlin: 'kt',
}

/**
 * Only names files; what can run is a separate table, so ruby gets rb here and still has no
 * runner. Case and outer spaces don't matter, and an unlisted language gives txt.
 */
const snippetExtension = (language: string) => ownValue(EXTENSIONS, language.trim().toLowerCase()) ?? 'txt'

const hasCode = (block: CodeBlockEntry | undefined): block is CodeBlockEntry => Boolean(block?.code.trim())

function openInEditor(context: RichDocumentActionContext): unknown {
  const block = codeBlockOf(context)
  if (!block) return undefined
  const language = block.language || 'plaintext'
  const name = `snippet.${snippetExtension(language)}`
  const title = block.title ?? 'Code from answer'
  return readCodeBlockDoors().openInEditor?.({ name, path: name, language, content: block.code, title }, context)
}

async function saveToScratch(context: RichDocumentActionContext): Promise<void> {
  const block = codeBlockOf(context)
  if (!hasCode(block)) return void toast.error('No code to save')
  // Cuts the ISO time after the seconds and swaps the T and the colons for hyphens, so T09:05:07
  // becomes -09-05-07. The time is UTC.
  const stamp = new Date().toISOString().slice(0, 19).replaceAll(/[:T]/g, '-')
  const name = `snippet-${stamp}.${snippetExtension(block.language)}`
  const file = { name, language: block.language || 'plaintext', content: block.code }
  try {
    // The success toast needs a truthy answer; a door that answers false or nothing causes no
    // toast here.
    if (await readCodeBlockDoors().saveToScratch?.(file, context)) toast.success('Saved code to Scratch')
  } catch (failure) {
    toast.error(textFieldOf(failure, 'message') || 'Failed to save code')
  }
}

function runLabel(context: RichDocumentActionContext): string {
  const block = codeBlockOf(context)
  if (!block) return 'Run'
  // Only null means that no sandbox would run it; undefined means that this is decided at the
  // press, and the label then names the Cloud Computer. For js with just runLocally, the command
  // "node -" gives "Run on this computer (node)".
  const place = sandboxFor(block, context) === null ? 'Run on this computer' : 'Run in Cloud Computer'
  const program = runnerCommand(block.language)?.split(' ')[0]
  return program ? `${place} (${program})` : place
}

function canRun(context: RichDocumentActionContext): boolean {
  const block = codeBlockOf(context)
  if (!block?.onRunResult) return false
  // A language without a runner passes when runLocally is there; runCodeBlock then reports that it
  // can't run.
  return sandboxFor(block, context) !== null || readCodeBlockDoors().runLocally !== undefined
}

/** The rows of a block of data. */
const tableOf = (block: CodeBlockEntry) =>
  /^(?:csv|tsv)$/i.test(block.language.trim()) ? parseDelimitedTable(block.code) : null

function canChart(context: RichDocumentActionContext): boolean {
  const block = codeBlockOf(context)
  const table = block?.onToggleChart ? tableOf(block) : null
  return table !== null && isChartable(table)
}

function canSaveToTable(context: RichDocumentActionContext): boolean {
  const block = codeBlockOf(context)
  return block?.onSaveToTable !== undefined && tableOf(block) !== null
}

function saveToTable(context: RichDocumentActionContext): void {
  const block = codeBlockOf(context)
  const table = block && tableOf(block)
  if (table) block.onSaveToTable?.(table)
}

const CODE_ROW = { supportedSources: ['raw'], renderSlot: 'overflow' } as const

/**
 * Scratch and the chart both have order 3. The menu's sort is stable, so on a tie the one
 * registered earlier comes first, which is Scratch when both are registered from here.
 */
const CODE_BLOCK_ACTIONS: readonly RichDocumentAction[] = [
  {
    ...CODE_ROW,
    id: 'code-block-open-in-editor',
    label: 'Open in code editor',
    icon: ExternalLinkGlyph,
    order: 0,
    category: 'edit',
    visible: (context) => hasCode(codeBlockOf(context)) && readCodeBlockDoors().openInEditor !== undefined,
    run: openInEditor,
  },
  {
    ...CODE_ROW,
    id: 'code-block-save-to-scratch',
    label: 'Save code to Scratch',
    icon: FileCodeGlyph,
    order: 3,
    category: 'save',
    visible: (context) => hasCode(codeBlockOf(context)) && readCodeBlockDoors().saveToScratch !== undefined,
    run: saveToScratch,
  },
  {
    ...CODE_ROW,
    id: 'code-block-run',
    label: runLabel,
    icon: PlayGlyph,
    order: 2,
    category: 'edit',
    visible: canRun,
    run: runCodeBlock,
  },
  {
    ...CODE_ROW,
    id: 'code-block-chart',
    label: 'Chart this data',
    icon: ChartColumnGlyph,
    order: 3,
    category: 'edit',
    visible: canChart,
    run: (context) => codeBlockOf(context)?.onToggleChart?.(),
  },
  {
    ...CODE_ROW,
    id: 'code-block-save-to-table',
    label: 'Save to table',
    icon: TableGlyph,
    order: 4,
    category: 'save',
    visible: canSaveToTable,
    run: saveToTable,
  },
]

/** Leaves out each row that the host has registered itself. */
export function registerCodeBlockActions(): void {
  // This runs each time a menu is built. The lookup lets the host register its rows first and also
  // finds the ids from earlier calls, so a repeat adds nothing and doesn't reach the duplicate
  // error.
  for (const action of CODE_BLOCK_ACTIONS) {
    if (!getRichDocumentAction(action.id)) registerOwnedRichDocumentAction(action, 'rich-content:code-block')
  }
}
