/*
 * Checks how HTML is titled and published, how code is saved and which agents are offered for it,
 * by running the hooks against a host registered for the test. The host's functions are mocks that
 * succeed, fail or stay pending on cue, which makes the states between two clicks visible. Toasts
 * and console errors are recorded and compared as well. The host is taken back after a test, so
 * that its functions don't reach the next one.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { afterEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { registerKindHost } from '../../host/register'
import { htmlPageTitle, usePublishPageRows } from './html-page-rows'
import { useAiEditRows } from './use-ai-edit-rows'
import { useCodeSaveActions } from './use-code-save-actions'

/**
 * The line break and the double space in the title must collapse, which gives "A page".
 */
const PAGE = '<!doctype html><html><head><title>\n A  page </title></head><body></body></html>'

let takeBack: (() => void) | undefined
afterEach(() => {
  vi.restoreAllMocks()
  takeBack?.()
})

/**
 * Parentheses mark a disabled row, so one comparison covers both the label and the state.
 */
const labels = (rows: readonly MenuItem[]) => rows.map(({ label, disabled }) => (disabled ? `(${label})` : label))

test.for([
  [PAGE, 'A page'],
  ['<TITLE lang="en">x</TITLE>', 'x'],
  ['<title></title>', 'HTML Preview'],
  ['<titles>x</titles>', 'HTML Preview'],
  ['<title', 'HTML Preview'],
] as const)('the title of %j', ([html, title]) => {
  expect(htmlPageTitle(html)).toBe(title)
})

test('a page is published once, and then can be taken back', async () => {
  const toasts = recordToasts()
  const heard = heardConsole()
  vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  // Left pending until the test resolves it, which holds the hook in its busy state.
  const published = Promise.withResolvers<{ pageId: string; url: string }>()
  const createPage = vi.fn(() => published.promise)
  // Fails once and then succeeds, so the same row can be tried twice.
  const deletePage = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(undefined)
  takeBack = registerKindHost({
    app: { HTMLPageService: { createPage, deletePage }, useHostUser: () => ({ id: 'ada' }) },
  })
  const { result, act } = await renderHook(() => usePublishPageRows(PAGE, 'HTML'))
  // Looks the row up at the time of the call, since the rows change between steps. The action's
  // promise is dropped, otherwise the first run would wait for a publish that is still pending.
  const run = (index: number) => act(async () => void result.current[index]?.action?.())

  expect(labels(result.current)).toEqual(['Publish as page'])
  await run(0)
  // Calls the action although its row is disabled by now; the hook's own guard must keep
  // createPage at one call.
  await run(0)
  expect(labels(result.current)).toEqual(['(Publish as page)'])
  expect(createPage.mock.calls).toEqual([[PAGE, 'A page', 'Generated from code block', 'ada']])

  published.resolve({ pageId: '7', url: 'https://pages.example/7' })
  await expect.poll(() => labels(result.current)).toEqual(['Copy page link', 'Open page', 'Unpublish page'])
  await run(2)
  // After the failure the page is still known, so index 2 is still the row that unpublishes.
  await expect.poll(() => heard.error).toEqual(['[code-actions] unpublish failed'])
  await run(2)
  await expect.poll(() => labels(result.current)).toEqual(['Publish as page'])
  expect(toasts.map(([, message]) => message)).toEqual([
    'Page published - link copied',
    'Could not unpublish the page',
    'Page unpublished',
  ])
})

test('code is saved for an editor, but no blanks', async () => {
  const toasts = recordToasts()
  heardConsole()
  const save = vi.fn().mockResolvedValueOnce(undefined).mockRejectedValueOnce(new Error('The disk is full.'))
  takeBack = registerKindHost({ app: { useSaveAndOpenInCodeEditor: () => save } })
  // Blank code must return before it reaches save, or it would use up the first mocked result and
  // the count of two below would be wrong.
  const blank = await renderHook(() => useCodeSaveActions({ code: ' \n', language: 'ts' }))
  await blank.result.current.openInEditor?.()
  const { result, act } = await renderHook(() => useCodeSaveActions({ code: 'let a', language: 'ts' }))
  expect(result.current.saveToCode).toBeUndefined()
  await act(async () => result.current.openInEditor?.())
  await act(async () => result.current.openInEditor?.())
  expect(save.mock.calls).toHaveLength(2)
  expect(save.mock.calls[0]?.[0]).toMatchObject({
    name: expect.stringMatching(/^snippet-\d{4}-\d\d-\d\dT\d\d-\d\d-\d\d\.ts$/),
    content: 'let a',
    folderName: 'Chat Captures',
  })
  expect(toasts).toEqual([['error', 'Could not save the code', { description: 'The disk is full.' }]])
})

test('each agent that may edit code has one row', async () => {
  const onEdit = vi.fn()
  const { result } = await renderHook(() => useAiEditRows(onEdit, ['prompt-app-ui-editor', 'code_editor.code_edit']))
  // The agents arrive through a dynamic import, so the first render may have no rows yet.
  await expect
    .poll(() => labels(result.current))
    .toEqual(['Code Editor', 'Code Editor (Dynamic Context)', 'Prompt App Code Editor'])
  result.current[2]?.action?.()
  expect(onEdit.mock.calls).toEqual([
    [{ mandateKey: 'code_editor.prompt_app_ui_edit', title: 'Prompt App Code Editor' }],
  ])
})
