/*
 * Finds out what the steps of a run would spend and words the question put to the person
 * beforehand. Steps come as unknown data and may hold further steps, so `costsOf` walks them and
 * gathers a cost for each, `runStepsSpend` keeps those worth asking about, and `runSpendQuestion`
 * makes a sentence of them.
 */
import type { FailureWords } from './failure-words'

/** The costs that a person is asked about before a run. */
type RunSpend = 'ai' | 'compute' | 'message'
/**
 * The two added here are told apart in the table, but neither leads to a question.
 */
type RunStepCost = RunSpend | 'app_action' | 'none'

/** What a run's steps cost. Uses nothing from outside but its argument: see `script.ts`. */
export function spendingRules({ listed }: FailureWords) {
  // A kind left out of this table counts as an AI step, so a new one that costs nothing must be
  // entered here to run unasked.
  const RUN_STEP_COST: Readonly<Record<string, RunStepCost>> = {
    set: 'none',
    add_row: 'none',
    edit_rows: 'none',
    notify: 'none',
    email: 'none',
    slack: 'none',
    webhook: 'none',
    if: 'none',
    for_each: 'none',
    find: 'none',
    update: 'none',
    archive: 'none',
    document: 'none',
    add_builtin_record: 'none',
    agent: 'ai',
    run_mandate: 'ai',
    script: 'compute',
    gmail: 'app_action',
    google_calendar_event: 'app_action',
    github_issue: 'app_action',
    outlook_mail: 'app_action',
    outlook_calendar_event: 'app_action',
    app_tool: 'app_action',
    slack_post: 'app_action',
    teams_message: 'app_action',
    sms: 'message',
  }
  // Also the order in which the question names them.
  const RUN_ASKS_BEFORE: readonly RunSpend[] = ['ai', 'compute', 'message']
  const NOUNS = { ai: 'an AI step', compute: 'a script', message: 'a text message' }

  // Whatever is no list counts as an empty one, which ends the walk at steps without children.
  const recordsIn = (list: unknown): Record<string, unknown>[] =>
    Array.isArray(list) ? list.filter((item) => typeof item === 'object' && item !== null) : []

  // A step that this copy does not know may cost the most, so the person is asked.
  const costOf = (kind: string) => (Object.hasOwn(RUN_STEP_COST, kind) && RUN_STEP_COST[kind]) || 'ai'

  function costsOf(steps: unknown): RunStepCost[] {
    // The step's own cost comes first, then those of its `actions`, its `else` and the `actions`
    // of each branch, to any depth. A step whose `do` is no string adds nothing itself, but its
    // children still count.
    return recordsIn(steps).flatMap((step) => [
      ...(typeof step.do === 'string' ? [costOf(step.do)] : []),
      ...[step.actions, step.else, ...recordsIn(step.branches).map((branch) => branch.actions)].flatMap(costsOf),
    ])
  }

  function runStepsSpend(steps: unknown): RunSpend[] {
    const costs = costsOf(steps)
    // Filtering the fixed list, not the costs found, names each cost once: three scripts and an
    // agent give `ai` and `compute`.
    return RUN_ASKS_BEFORE.filter((cost) => costs.includes(cost))
  }

  function runSpendQuestion(spends: readonly RunSpend[]): string | undefined {
    // `undefined` means that there is nothing to ask.
    return spends.length === 0 ? undefined : `This runs ${listed(spends.map((spend) => NOUNS[spend]))}.`
  }

  return {
    RUN_ASKS_BEFORE,
    RUN_CHECK_FAILED_QUESTION: 'Couldn’t check what this runs. Run it anyway?',
    RUN_COST_NOTE: 'Cost shows after it runs.',
    RUN_STEP_COST,
    runSpendQuestion,
    runStepsSpend,
  }
}
