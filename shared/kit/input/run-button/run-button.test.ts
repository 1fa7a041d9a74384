/*
 * Runs the run button's rules twice, once as imported and once as the script text evaluated in a
 * context of its own. The first test compares the names that both define; the tables after it then
 * put the same cases to each. A rule that leaned on something outside its maker would pass as a
 * package and fail as a script.
 */
import { runInNewContext } from 'node:vm'
import { describe, expect, test } from 'vitest'
import { RUN_BUTTON_SCRIPT, type RunState } from '.'
import * as packaged from './rules'

const page = {}
// The script assigns to `globalThis`, which in this context is `page`, so its constants and
// functions end up as properties there.
runInNewContext(RUN_BUTTON_SCRIPT, page)

test('the script defines the names of the package, and no others', () => {
  expect(Object.keys(page).toSorted()).toEqual(Object.keys(packaged).toSorted())
})

// Every case runs on both, which shows that no rule reaches for something the script does not carry.
describe.each([
  ['the package', packaged],
  ['the script', page as typeof packaged],
])('in %s', (_, rules) => {
  const failed = { tone: 'danger', retry: true, dismiss: true }

  // The flags name only what differs from a plain face. The run that can't be found comes in the
  // phase "failed" and still gets no retry, since its raw error turns it into a removed one.
  test.each<[RunState, string, object]>([
    [{ phase: 'starting' }, 'Starting…', { tone: 'busy' }],
    [{ phase: 'streaming', text: ' Writing ' }, 'Writing', { tone: 'busy' }],
    [{ phase: 'streaming', label: ' Send ', text: '```json' }, 'Send is running', { tone: 'busy' }],
    [{ phase: 'streaming', text: 'Here: {"\\_\\_kind" : "quiz"' }, 'Running', { tone: 'busy' }],
    [{ phase: 'saving', column: 'Notes' }, 'Saving to Notes…', { tone: 'busy' }],
    [{ phase: 'waiting', error: 'Approve it.' }, 'Waiting for you: Approve it.', {}],
    [{ phase: 'still' }, 'Still running on the server.', { checkAgain: true }],
    [{ phase: 'stopped' }, 'Stopped', { dismiss: true }],
    [{ phase: 'failed', error: "run_id can't be found any more" }, 'This run was removed.', {}],
    [{ phase: 'failed', label: 'Send' }, 'Send failed.', failed],
    [{ phase: 'failed', error: 'The mailbox is busy.' }, 'Failed: The mailbox is busy.', failed],
    [
      { phase: 'failed', afterReload: true, error: 'HTTP 403' },
      "Last try didn't finish — You don't have access to do this.",
      failed,
    ],
    [{ phase: 'paused', label: 'Send' }, 'Send: status unknown', {}],
  ])('%j says "%s"', (run, says, flags) => {
    // `toEqual` does not compare the types of objects, which matters here: the script makes its
    // faces in another context, with another `Object`.
    expect(rules.runButtonSays(run)).toEqual({ says, tone: 'plain', retry: false, checkAgain: false, ...flags })
  })

  // Each trips a machine mark, or the length limit by one character, and fits none of the known
  // reasons. A text that fits one, such as "HTTP 403" above, would get that sentence instead.
  test.each([
    'x'.repeat(281),
    'bad step_kind',
    "Mandate 'a' broke",
    'oops at /srv/run.py:12',
    'status 500',
    'got {"a": 1}',
  ])('machine text never shows (%#)', (error) => {
    expect(rules.runButtonSays({ phase: 'failed', label: 'Send', error }).says).toBe(
      "This didn't finish. Check what it needs, then try again.",
    )
  })

  // The first three rows test how names are cut out, the others one reason each. The last holds
  // "busy" and "404" only inside longer words, and so must find none.
  test.each([
    ['step failed, missing: start_date and end_date', 'This needs start date and end date first.'],
    ['Required fields: A, b_and_c, and D.', 'This needs a, b and c and d first.'],
    ['It did not get every value it requires: topic. Quota', 'This needs topic first.'],
    ['insufficient_credits (429)', "You're out of points for today."],
    ['Rate-limit hit', 'The service is busy — try again in a minute.'],
    ['TimedOut', 'That took too long — try again.'],
    ['no API_key', 'This needs an account connected first.'],
    ['unexpected member', "This didn't accept what the button sent. Check its input, then try again."],
    ['not_found', "What this runs wasn't found. It may have been moved or removed."],
    ['error 409', 'This conflicts with something already saved. Refresh, then try again.'],
    ['busywork in row 14041', undefined],
  ])('"%s" reads "%s"', (raw, sentence) => expect(rules.plainFailureReason(raw)).toBe(sentence))

  // `gmail` has a cost, but none that is asked about, and `null` is passed over. `toString` would
  // be found on any object, so it shows that only the table's own entries count. The last row
  // finds its steps in `else` and two levels down in `branches`, and names them in the order of
  // `RUN_ASKS_BEFORE`, not in the order found.
  test.each([
    [[{ do: 'set' }, { do: 'gmail' }, null], undefined],
    [[{ do: 'toString' }], 'This runs an AI step.'],
    [
      [
        {
          do: 'if',
          else: [{ do: 'sms' }],
          branches: [{ actions: [{ do: 'for_each', actions: [{ do: 'script' }, { do: 'agent' }] }] }],
        },
      ],
      'This runs an AI step, a script and a text message.',
    ],
  ])('the person is asked about what the steps spend (%#)', (steps, question) => {
    expect(rules.runSpendQuestion(rules.runStepsSpend(steps))).toBe(question)
  })

  test('a throw is told in its own words, when it has any', () => {
    expect(rules.runButtonThrownWords('Send', new Error(' No. '))).toBe('Send did not finish: No.')
    // The path and the error code are both machine marks and no reason fits, so nothing of the
    // message is shown.
    const full = new Error("ENOSPC: no space left on device, write '/home/ada/outbox'")
    expect(rules.runButtonThrownWords('Send', full)).toBe('Send did not finish. Nothing more was said.')
    expect(rules.runButtonThrownWords('Send', 7)).toBe('Send did not finish. Nothing more was said.')
  })
})
