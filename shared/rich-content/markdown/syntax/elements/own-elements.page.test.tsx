/*
 * Draws Markdown through MarkdownCore in a real browser and checks what a reader meets: tabs,
 * contents, references, wiki links, embeds and mentions. The draw helper registers a test's
 * bindings, if it has some, and then renders the text inside a document root. Tests without
 * bindings see the plain-word fallback, the others answer the lookups with small stubs. Since
 * lookups and late parts settle after the first draw, most checks wait by expect.element or
 * expect.poll before plain expects count calls or nodes.
 */
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { webAddressOf } from '@quendal/records/entity-refs'
import type { AppBindings } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { MarkdownCore } from '../../markdown-core'

beforeEach(freshHost)

const ADA = '3f2504e0-4f89-11d3-9a0c-0305e82c3301'

/**
 * The bindings go to the host before the render, because the elements ask for them while they
 * draw. Without app nothing is registered here, which the test of notes and people as plain words
 * counts on.
 */
const draw = (text: string, app?: Partial<AppBindings>) => {
  if (app) registerKindHost({ app })
  return render(
    <main data-orvek-doc-root="">
      <MarkdownCore preset="chat" withoutHost>
        {text}
      </MarkdownCore>
    </main>,
  )
}

test('tabs, callouts, contents and references are reached by keyboard, and their problems are none', async () => {
  const page = await draw(
    '[toc]\n\n# Costs\n\n::::tabs\n:::tab[One]\nFirst\n:::\n:::tab[Two]\nSecond\n:::\n::::\n\n> [!tip]- More\n> Inside\n\nSee @fig:a and @fig:none\n\n:::figure[Plan]{#fig:a}\nDrawn\n:::',
  )
  const [one, two] = [page.getByRole('tab', { name: 'One' }), page.getByRole('tab', { name: 'Two' })]
  await expect.element(page.getByText('First')).toBeVisible()
  await expect.element(page.getByText('Second')).not.toBeVisible()
  one.element().focus()
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(page.getByText('Second')).toBeVisible()
  await expect.element(two).toHaveAttribute('aria-selected', 'true')
  await expect.element(page.getByRole('link', { name: 'Costs' })).toBeVisible()
  await expect.element(page.getByRole('link', { name: 'Figure 1' })).toBeVisible()
  await expect.element(page.getByText('@fig:none?')).toBeVisible()
  expect(await accessibilityProblems(page.container)).toEqual([])
})

test('without anyone to ask, notes and people are their words', async () => {
  const page = await draw(`[[Plan]], ![[Plan]] and [Ada](mention:user/${ADA})`)
  await expect.poll(() => page.container.textContent).toBe('Plan, Plan and @Ada')
})

test('a missing note is created once, and then linked', async () => {
  const toasts = recordToasts()
  // Creation stays pending until the test resolves it, so both clicks fall into the time in which
  // the first call is still under way.
  const created = Promise.withResolvers<{ address: string }>()
  const createNote = vi.fn(() => created.promise)
  const page = await draw('[[Plan#costs|the plan]]', {
    useWikiTarget: () => ({ state: 'missing', title: 'Plan' }),
    createNote,
  })
  const link = page.getByRole('button', { name: 'the plan' })
  await expect.element(link).toHaveAttribute('title', 'No page named "Plan" yet. Click to create it.')
  const button = link.element() as HTMLElement
  // Two clicks in one go leave React no time to redraw the button as disabled. What holds the
  // second one back is the ref in MissingNote, not the disabled state.
  button.click()
  button.click()
  created.resolve({ address: '/notes/plan' })
  await expect
    .element(page.getByRole('link', { name: 'the plan' }))
    .toHaveAttribute('href', webAddressOf('/notes/plan'))
  // One call, and with "Plan" alone: the "#costs" of the target names a place in the note and is
  // cut off before creation.
  expect(createNote.mock.calls).toEqual([['Plan']])
  expect(toasts).toMatchObject([['success', 'Note created', { description: 'Plan' }]])
})

test('a note that embeds itself is drawn once, and linked inside', async () => {
  const loadNoteBody = vi.fn(async () => ({ body: 'Me again:\n\n![[Plan]]' }))
  const page = await draw('![[Plan]]', {
    useWikiTarget: () => ({ state: 'found', id: 'n1', title: 'Plan', typeLabel: 'Note', address: '/notes/1' }),
    loadNoteBody,
  })
  await expect.element(page.getByText('Me again:')).toBeVisible()
  // The outer embed is a card and holds no wiki link. The inner one finds n1 among the notes
  // around it and becomes a link in a wrapper, which gives one link but two [data-wiki-embed]
  // elements.
  await expect.poll(() => page.container.querySelectorAll('[data-wikilink="found"]').length).toBe(1)
  expect(page.container.querySelectorAll('[data-wiki-embed]')).toHaveLength(2)
  expect(loadNoteBody).toHaveBeenCalledTimes(1)
})

test('a mentioned person is looked up, and opens as a card', async () => {
  // replace changes just the first 3, so B's id begins with 4f25 and the lookup below finds nobody
  // for it.
  const page = await draw(`[A](mention:user/${ADA}) and [B](mention:user/${ADA.replace('3', '4')})`, {
    lookUpPerson: async (id) => (id === ADA ? { userId: ADA, name: 'Ada Holm', role: 'Owner' } : undefined),
    PersonCard: ({ userId, onClose }) => (
      <button type="button" onClick={onClose}>
        Card of {userId}
      </button>
    ),
  })
  await expect.element(page.getByTitle('Not someone you share an organization with')).toHaveTextContent('@B')
  await page.getByRole('button', { name: 'Ada Holm' }).click()
  await page.getByText(`Card of ${ADA}`).click()
  await expect.element(page.getByText(`Card of ${ADA}`)).not.toBeInTheDocument()
})

test('a number behind an Arabic mention stays behind it', async () => {
  const page = await draw(`Tomorrow morning please ask [أحمد](mention:user/${ADA}) 12 questions about the repairs`)
  const mention = page.getByText('@أحمد')
  await expect.element(mention).toBeVisible()
  // The digits share a text node with the words behind them, so a Range measures them alone.
  // Without isolation, the bidirectional rules would count the number to the Arabic run and show
  // it on the left of the name.
  const number = new Range()
  const rest = page.getByText('questions', { exact: false }).element().lastChild as Text
  number.setStart(rest, rest.data.indexOf('12'))
  number.setEnd(rest, rest.data.indexOf('12') + 2)
  expect(number.getBoundingClientRect().left).toBeGreaterThan(mention.element().getBoundingClientRect().right)
})
