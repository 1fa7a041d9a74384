/*
 * Checks the answer tools from the menu rows down to what a run or a save reports. toolsFor
 * registers a host with the given doors, builds the rows through codeBlockRegistryMenuItems, and
 * hands back their labels along with a function that presses one row by its key. What a run
 * reports is collected in a list, so a test can compare the whole sequence or just its end. The
 * registry of rows outlives a single test, while the doors are registered afresh before rows are
 * built.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { afterEach, expect, test, vi } from 'vitest'
import { registerKindHost } from '../../host/register'
import type { CodeRunStatus } from './code-block-entry'
import type { CodeBlockDoors } from './doors'
import { codeBlockRegistryMenuItems } from './menu-items'
import { registerOwnedRichDocumentAction, registerRichDocumentAction } from './registry'

afterEach(() => vi.restoreAllMocks())

const RESULT = { exitCode: 0, durationMs: 5, command: 'python3 -', stdout: 'hi', stderr: '' }

/** The rows for a piece of code, and what its run reported. */
function toolsFor(language: string, doors: CodeBlockDoors = {}, code = 'print(1)') {
  registerKindHost({ codeBlockDoors: () => doors })
  const reports: (CodeRunStatus | null)[] = []
  const items = codeBlockRegistryMenuItems({ code, language, onRunResult: (status) => reports.push(status) }, true)
  const run = async (key: string) => {
    await items.find((item) => item.key === key)?.action?.()
    return reports
  }
  return { labels: items.map(({ label }) => label), run }
}

const runLocally = vi.fn(async () => RESULT)
const HERE = { place: 'on this computer' }

test('without doors there are no tools', () => {
  expect(toolsFor('python').labels).toEqual([])
})

test('the tools come in their order', () => {
  // The orders are 0 for the editor, 2 for the run and 3 for Scratch, though Scratch is declared
  // before the run. With no sandboxNow the sandbox is still undecided, and the label names the
  // Cloud Computer all the same.
  const doors = { openInEditor: vi.fn(), saveToScratch: vi.fn(), runInSandbox: vi.fn() }
  expect(toolsFor('Python', doors).labels).toEqual([
    'Open in code editor',
    'Run in Cloud Computer (python3)',
    'Save code to Scratch',
  ])
  // Blank code leaves nothing to open or save, but canRun doesn't look at the code, so the run row
  // stays.
  expect(toolsFor('python', doors, ' ').labels).toEqual(['Run in Cloud Computer (python3)'])
})

// With runLocally as the only door, sandboxFor answers null and no lookup takes place. A language
// without a runner still gets its row, without a program in brackets, and the press reports why it
// can't run. The name constructor is tried because a plain lookup in the table of commands would
// find the one that objects inherit.
test.for<[language: string, label: string, reports: unknown[]]>([
  [
    'js',
    'Run on this computer (node)',
    [
      { status: 'running', ...HERE },
      { status: 'done', result: RESULT, ...HERE },
    ],
  ],
  [
    'ruby',
    'Run on this computer',
    [
      {
        status: 'error',
        message: "Orvek can't run ruby code on this computer. It runs Python, JavaScript and shell code.",
        ...HERE,
      },
    ],
  ],
  [
    'constructor',
    'Run on this computer',
    [{ status: 'error', message: expect.stringContaining("can't run constructor code"), ...HERE }],
  ],
])('%s code on this computer', async ([language, label, reports]) => {
  const { labels, run } = toolsFor(language, { runLocally })
  expect(labels).toEqual([label])
  expect(await run('code-block-run')).toEqual(reports)
})

// Just the last report is compared, since one or two running reports come before it. An Error with
// a blank message falls back to the set sentence, a rejected string is shown as it is, and an
// empty answer ends in null, which closes the output.
test.for<[what: string, doors: CodeBlockDoors, last: CodeRunStatus | null]>([
  [
    'answers',
    { sandboxAtPress: async () => 'box', runInSandbox: async () => RESULT },
    { status: 'done', result: RESULT },
  ],
  ['answers nothing', { sandboxAtPress: async () => 'box', runInSandbox: async () => null }, null],
  [
    'fails without words',
    { sandboxAtPress: async () => 'box', runInSandbox: () => Promise.reject(new Error(' ')) },
    { status: 'error', message: 'The Cloud Computer did not run the code' },
  ],
  [
    'cannot be found',
    { sandboxAtPress: () => Promise.reject('No network.'), runInSandbox: async () => RESULT },
    { status: 'error', message: 'No network.' },
  ],
  [
    'is missing',
    { runInSandbox: async () => RESULT },
    { status: 'error', message: "This chat has no Cloud Computer, so the code can't run here." },
  ],
])('a sandbox that %s', async ([, doors, last]) => {
  expect((await toolsFor('python', doors).run('code-block-run')).at(-1)).toEqual(last)
})

test('a save says how it went', async () => {
  const toasts = recordToasts()
  const saveToScratch = vi.fn<(file: { name: string }) => Promise<boolean>>().mockResolvedValueOnce(true)
  saveToScratch.mockRejectedValueOnce(new Error('The disk is full.'))
  const { run } = toolsFor('yaml', { saveToScratch })
  await run('code-block-save-to-scratch')
  await run('code-block-save-to-scratch')
  expect(toasts.map(([level, message]) => [level, message])).toEqual([
    ['success', 'Saved code to Scratch'],
    ['error', 'The disk is full.'],
  ])
  expect(saveToScratch.mock.calls[0]?.[0].name).toMatch(/^snippet-\d{4}-\d\d-\d\d-\d\d-\d\d-\d\d\.yml$/)
})

test('a row of the host that throws is absent, and no id is taken twice', () => {
  const heard = heardConsole()
  const row = {
    id: 'code-block-broken',
    label: 'Broken',
    category: 'edit',
    supportedSources: ['raw'],
    renderSlot: 'overflow',
    run: () => {},
    visible: () => {
      throw new Error('no')
    },
  }
  // The default owner, host, takes the id first; another owner is turned down with false, while
  // the plain registration throws.
  expect(registerOwnedRichDocumentAction(row)).toBe(true)
  expect(registerOwnedRichDocumentAction(row, 'another')).toBe(false)
  expect(() => registerRichDocumentAction(row)).toThrow('code-block-broken')
  expect(toolsFor('python').labels).toEqual([])
  expect(heard.error).toEqual(['[rich-document] action "code-block-broken" visible() threw; the row is absent'])
})

test.for([
  ['CSV', 'month,sold\nMay,3', ['Chart this data', 'Save to table']],
  ['csv', 'month,mood\nMay,good', ['Save to table']],
  ['python', 'month,sold\nMay,3', []],
] as const)('%s code that says %j has the tools %j', async ([language, code, labels]) => {
  registerKindHost({ codeBlockDoors: () => ({}) })
  const called: unknown[] = []
  const block = {
    ...{ code, language },
    onToggleChart: () => called.push('Chart this data'),
    onSaveToTable: ({ headers }: { readonly headers: readonly string[] }) =>
      headers[0] === 'month' && called.push('Save to table'),
  }
  const items = codeBlockRegistryMenuItems(block, true)
  expect(items.map(({ label }) => label)).toEqual(labels)
  for (const { action } of items) await action?.()
  expect(called).toEqual(labels)
  // Without the callbacks there is nowhere for the chart or the table to go, so the same code gets
  // no rows.
  expect(codeBlockRegistryMenuItems({ code, language }, true)).toEqual([])
})
