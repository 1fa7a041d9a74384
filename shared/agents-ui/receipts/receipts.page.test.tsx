/*
 * Renders receipts and directives in a browser and checks what a reader would see and could press.
 * Each test starts from a fresh host and then registers just the application parts it needs, so
 * nothing registered in one test reaches the next. The cases cover the wording of receipts, the
 * reading of thread links, a card that follows its ledger, and references with good and bad
 * addresses.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { loadDirectiveReceiptBlock } from '@quendal/rich-content/late-parts'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import DirectiveTier from './directive-tier'
import { readThreadLink } from './thread-link'

beforeEach(() => {
  freshHost()
  heardConsole()
})

const { default: Receipt } = await loadDirectiveReceiptBlock()
/**
 * A complete link but for the handle, which is empty and so must be read as null.
 */
const THREAD = { entity_type: 'note', entity_id: '1', root_id: '2', handle: '' }
const RECORDS = { resource_kind: 'task', resource_ids: ['1'], message: 'M' }

// The texts are joined without spaces: message "M", label "Building" and progress "Build 1" give
// "MBuildingBuild 1". "Card of 1" has no "M", which shows that the fallback row isn't drawn beside
// the card. A reply that was blocked, or whose thread has no first comment, keeps its message but
// loses the button.
test.for<[object, string]>([
  [{ message: 'M', outcome: 'odd' }, 'MDone'],
  [{ message: 'M', outcome: 'blocked' }, 'MNot applied'],
  [{ ...RECORDS, resource_kind: 'agent_factory_build', outcome: 'pending' }, 'MBuildingBuild 1'],
  [{ ...RECORDS, resource_kind: 'agent_factory_build', outcome: 'failed' }, 'MFailed'],
  [{ ...RECORDS, directive: 'directive_v1_create_task' }, 'Card of 1'],
  [{ ...RECORDS, directive: 'directive_v1_create_task', outcome: 'already_applied' }, 'MAlready done'],
  [{ ...RECORDS, directive: 'directive_v1_action_create_task' }, 'MDone'],
  [{ message: 'M', directive: 'directive_v1_action_comment_reply', thread: THREAD }, 'MOpen thread'],
  [{ message: 'M', directive: 'directive_v1_action_comment_reply', thread: THREAD, outcome: 'blocked' }, 'M'],
  [{ message: 'M', directive: 'directive_v1_action_comment_reply', thread: { ...THREAD, root_id: '' } }, 'M'],
])('the receipt %j reads "%s"', async ([receipt, text]) => {
  // These parts return plain text, so the expected string tells which of them was drawn and with
  // which ids.
  registerKindHost({
    app: {
      AgentBuildProgress: ({ buildId }) => `Build ${buildId}`,
      DirectiveRecordCard: ({ resourceIds }) => `Card of ${resourceIds}`,
      useOpenCommentThread: () => vi.fn(),
    },
  })
  const { container } = await render(<Receipt {...receipt} />)
  expect(container.textContent).toBe(text)
})

test('a thread has an entity, an id and a first comment', () => {
  expect(readThreadLink(THREAD)).toEqual({ entity: 'note', id: '1', rootId: '2', replyId: null, handle: null })
  // A numeric id is refused, not turned into a string; null, a bare string and an empty array give
  // no link either.
  expect([{ ...THREAD, entity_id: 1 }, null, 'x', []].map(readThreadLink)).toEqual([null, null, null, null])
})

test('without a host of its own, a card hears from the conversation’s ledger whether it has run', async () => {
  // The registered hook reads this variable at each call, so assigning a new object changes what
  // the next render sees.
  let ledger = { version: 1, state: 'none' }
  registerKindHost({
    app: { useDirectiveLedger: () => ({ version: ledger.version, applyState: async () => ledger }) },
  })
  const content = JSON.stringify({ __kind: 'directive_v1_create_task', items: [{ name: 'A' }] })
  const tier = () => <DirectiveTier content={content} conversationId="talk" />
  const { rerender } = await render(tier())
  await expect.element(page.getByText('Create Task')).toBeVisible()
  // The version moves along with the state, because a new version is what makes the tier build a
  // new host and the card ask again.
  ledger = { version: 2, state: 'applied' }
  // Assigning a plain variable renders nothing by itself.
  await rerender(tier())
  await expect.element(page.getByText('Applied 1')).toBeVisible()
  expect(page.getByRole('button', { name: 'Run again' }).elements()).toEqual([])
})

test('a reference opens in the application, at its address, or not at all', async () => {
  // The spy keeps a real tab from opening and returns a window, as a successful call would.
  const [navigate, open] = [vi.fn(), vi.spyOn(window, 'open').mockReturnValue(window)]
  registerKindHost({
    app: {
      useAppNavigate: () => navigate,
      // The door opens for any item with an id, the script one included, so it is not the door
      // that holds that address back.
      useReferenceDoor: (_type, { id = '' }, name) => ({
        canOpen: id !== '',
        title: `Open ${name}`,
        primaryHref: id,
        activate: () => {},
        newTabHref: null,
        peek: null,
        trashed: false,
      }),
    },
  })
  const items = [
    { label: 'Task', id: '#task' },
    { label: 'Script', id: 'javascript:alert(1)' },
    { label: 'Site', url: ' https://example.org/a ' },
    { label: 'No site', url: 'https://' },
  ]
  await render(<DirectiveTier content={JSON.stringify({ __kind: 'directive_v1_reference_url', items })} />)
  await page.getByRole('link', { name: 'Task' }).click()
  expect(navigate.mock.calls).toEqual([['#task']])
  await page.getByRole('button', { name: 'Site' }).click()
  expect(open.mock.lastCall?.[0]).toContain('https://example.org/a')
  await expect.element(page.getByText('No site')).toBeVisible()
  // Of four items only two can be pressed: Task is a link and Site a button. The script address
  // and the one without a host are left with neither.
  expect([page.getByRole('link'), page.getByRole('button')].map((found) => found.elements().length)).toEqual([1, 1])
})
