/*
 * Runs the math problem in a real browser through `ArtifactStageView`, as a block and as a canvas.
 * The tests press the buttons a reader would press and look at what is visible or has focus. Every
 * test starts from a fresh host that supplies an address for the lessons, while the file import is
 * replaced by a mock whose result each test sets for itself.
 */
import { button, click } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { importMathProblemFile } from './math-problem-files'

// Only the import is replaced; the other exports of the module stay real. Without a result set by
// `mock...Once`, the mock returns undefined.
vi.mock('./math-problem-files', async (original) => ({
  ...(await original<object>()),
  importMathProblemFile: vi.fn(),
}))

/**
 * The answer holds a backslash and an `n`, not a line break. It is split there, which is why
 * `Done` can be found as a text of its own.
 */
const PROBLEM = {
  title: 'Lines',
  topic_name: 'Algebra',
  problem_statement: 'Find x',
  solutions: [
    { task: 'Halve it', steps: [{ title: 'Divide', equation: '2x = 4' }], solutionAnswer: '\\(x = 2\\)\\nDone' },
  ],
  final_statement: 'Well walked',
}

beforeEach(() => {
  freshHost()
  registerKindHost({ unifiedBlocks: true, app: { useMathLessonsHref: () => '#lessons' } })
})

/**
 * `more` is spread last, so a test can replace `data` as well as add a `mode`.
 */
const problem = (more: object = {}) => (
  <ArtifactStageView canvasType="math_problem" data={{ math_problem: PROBLEM }} {...more} />
)

test('a problem is walked through to its end, and again', async () => {
  await render(problem())
  await expect.element(page.getByText('Find x')).toBeVisible()
  await click(button('Start Interactive'))
  await click(button('Next'))
  await expect.element(page.getByText('Divide')).toBeVisible()
  // The first formula comes late, and moves the buttons down.
  await expect.poll(() => page.getByRole('math').elements()).toHaveLength(1)
  // This press only clears `hasJustOpened`: the first step is already open. The next one leads
  // from step 0, the last of one step, to the answer. With no transition, the final statement
  // follows directly.
  await click(button('Next'))
  await click(button('Next'))
  await expect.element(page.getByText('Done')).toBeVisible()
  await click(button('Next'))
  await expect.element(page.getByText('Well walked')).toBeVisible()
  await click(button('Next'))
  await expect.element(button('Review Again')).toHaveFocus()
  // The host does give an address, but the block does not show the link.
  await expect.element(page.getByRole('link', { name: 'Choose Another Lesson' })).not.toBeInTheDocument()
  await click(button('Review Again'))
  await expect.element(button('Start Interactive')).toHaveFocus()
})

test('an import starts at its overview, and one that fails changes nothing', async () => {
  const heard = heardConsole()
  await render(problem())
  await click(button('Start Interactive'))
  const load = async () => {
    ;(button('More actions').element() as HTMLElement).focus()
    await userEvent.keyboard('{Enter}')
    await click(page.getByRole('menuitem', { name: 'Import from file' }))
  }
  vi.mocked(importMathProblemFile).mockRejectedValueOnce(new Error('Invalid math problem format'))
  await load()
  await expect.element(page.getByText('Upload failed')).toBeVisible()
  expect(heard.error.flat()).toContain('Upload failed:')
  // The label `Next` exists only past the overview, so the failed import has left the walk where
  // it was.
  await expect.element(button('Next')).toBeVisible()
  vi.mocked(importMathProblemFile).mockResolvedValueOnce({ ...PROBLEM, title: 'Curves', problem_statement: 'Find y' })
  await load()
  await expect.element(page.getByText('Find y')).toBeVisible()
  // This label shows that the walk is back at the overview, though it was in the intro before the
  // import.
  await expect.element(button('Start Interactive')).toBeVisible()
})

test('the canvas shows the same, with the way back to the lessons', async () => {
  const { rerender } = await render(problem({ mode: 'canvas' }))
  await expect.element(page.getByRole('link', { name: 'All Lessons' })).toHaveAttribute('href', '#lessons')
  await click(button('Start Interactive'))
  await expect.element(page.getByText('Find x')).toBeVisible()
  await rerender(problem({ mode: 'canvas', data: { math_problem: { ...PROBLEM, problem_statement: 'Find z' } } }))
  await expect.element(page.getByText('Find z')).toBeVisible()
  // With no `data`, the view has only the raw text, whose problem is empty.
  await rerender(problem({ data: undefined, raw: '{"math_problem": {}}' }))
  await expect.element(page.getByText('This math problem could not be drawn')).toBeVisible()
})

test('an Arabic problem stands on its own side', async () => {
  await render(problem({ data: { math_problem: { ...PROBLEM, problem_statement: 'أوجد قيمة س' } } }))
  const statement = page.getByText('أوجد قيمة س').first()
  await expect.element(statement).toBeVisible()
  expect(getComputedStyle(statement.element()).direction).toBe('rtl')
})
