/*
 * Holds the table of built-in formats, in which each entry joins fixed facts for menus and files
 * with a test of the payload and a loader for its engine. The engines for simple text are imported
 * along with the table, while workbooks, documents and formatted HTML sit in chunks that are
 * fetched when `load` is called. The finished table is frozen deeply, so no importer can change it
 * for the others.
 */
import { loadChunk } from '@quendal/kit/chunk-loading'
import { deepFreeze } from '../deep-freeze'
import type { TransferPayload } from '../payload'
import { type ExportFormat, MIME } from './export-format'
import { htmlPageEngine, markdownEngine, plainTextEngine, textEngine } from './text-engines'

type Kind = TransferPayload['kind']

/**
 * A kind that joins `TransferPayload` later is refused by `only` but let in by `allBut`, so
 * entries with `allBut` need a look whenever a kind is added.
 */
const only =
  (...kinds: Kind[]) =>
  ({ kind }: TransferPayload) =>
    kinds.includes(kind)

const allBut =
  (...kinds: Kind[]) =>
  ({ kind }: TransferPayload) =>
    !kinds.includes(kind)

const BOTH = ['copy', 'download'] as const
const DOWNLOAD = ['download'] as const

/**
 * The import sits inside a function, so evaluating the table doesn't fetch the chunk. Both
 * workbook formats go through this loader.
 */
const workbooks = () => loadChunk(() => import('./workbook-engines'))
const documents = () => loadChunk(() => import('../../document/adapters'))

/**
 * `runsOn` is left out of the entries because the export below adds the same value to each of
 * them.
 */
const FORMATS: readonly Omit<ExportFormat, 'runsOn'>[] = [
  {
    id: 'plain',
    label: 'Plain text',
    extension: 'txt',
    mime: MIME.text,
    modes: BOTH,
    // No kind is refused: a registered payload, which most other entries turn away, is written as
    // pretty JSON.
    supports: () => true,
    load: async () => plainTextEngine,
  },
  {
    id: 'markdown',
    label: 'Markdown',
    extension: 'md',
    mime: MIME.markdown,
    modes: BOTH,
    supports: allBut('json', 'registered'),
    load: async () => markdownEngine,
  },
  {
    id: 'rich-html',
    label: 'Copy formatted',
    extension: 'html',
    mime: MIME.html,
    modes: ['copy'],
    supports: only('markdown'),
    // This chunk holds only the engine's shell. The Markdown converter behind it is imported on
    // its first build.
    load: async () => (await loadChunk(() => import('./rich-html-engine'))).richHtmlEngine,
  },
  {
    id: 'html',
    label: 'HTML page',
    extension: 'html',
    mime: MIME.html,
    modes: BOTH,
    supports: allBut('registered'),
    load: async () => htmlPageEngine,
  },
  {
    id: 'json',
    label: 'JSON',
    extension: 'json',
    mime: MIME.json,
    modes: BOTH,
    supports: allBut('registered'),
    load: async () => textEngine('json'),
  },
  {
    id: 'compact-json',
    label: 'Compact JSON',
    extension: 'json',
    mime: MIME.json,
    modes: BOTH,
    supports: allBut('registered'),
    load: async () => textEngine('compact-json'),
  },
  {
    id: 'csv',
    label: 'CSV',
    extension: 'csv',
    mime: MIME.csv,
    modes: BOTH,
    supports: only('rows'),
    load: async () => textEngine('csv'),
  },
  {
    id: 'tsv',
    label: 'Google Sheets',
    extension: 'tsv',
    mime: MIME.tsv,
    modes: BOTH,
    supports: only('rows'),
    load: async () => textEngine('tsv'),
  },
  {
    id: 'xlsx',
    label: 'Excel workbook',
    extension: 'xlsx',
    mime: MIME.workbook,
    modes: DOWNLOAD,
    supports: only('rows'),
    load: async () => (await workbooks()).xlsxEngine,
  },
  {
    id: 'xlsx-workbook',
    label: 'Excel workbook',
    extension: 'xlsx',
    mime: MIME.workbook,
    modes: DOWNLOAD,
    // The kind alone isn't enough here, since registered payloads also differ by `format`. The
    // engine makes the same test again when it builds.
    supports: (payload) => payload.kind === 'registered' && payload.format === 'workbook',
    load: async () => (await workbooks()).workbookEngine,
  },
  {
    id: 'pdf',
    label: 'PDF',
    extension: 'pdf',
    mime: 'application/pdf',
    modes: DOWNLOAD,
    supports: only('markdown', 'text'),
    // PDF, Word and EPUB share one chunk and differ only in the name given to `documentEngine`.
    load: async () => (await documents()).documentEngine('pdf'),
  },
  {
    id: 'docx',
    label: 'Word document',
    extension: 'docx',
    mime: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
    modes: DOWNLOAD,
    supports: only('markdown', 'text'),
    load: async () => (await documents()).documentEngine('docx'),
  },
  {
    id: 'epub',
    label: 'EPUB book',
    extension: 'epub',
    mime: 'application/epub+zip',
    modes: DOWNLOAD,
    supports: only('markdown', 'text'),
    load: async () => (await documents()).documentEngine('epub'),
  },
]

/** All formats in which content leaves the application, in the order of its menus. */
export const EXPORT_FORMATS: readonly ExportFormat[] = deepFreeze(
  FORMATS.map((format) => ({ ...format, runsOn: 'client' as const })),
)
