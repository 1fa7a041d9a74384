/*
 * Holds conversations, workflows and early cancellations in memory, next to the jobs and actions.
 * Lookups by id also take the person, and somebody else's id gives the same undefined as an
 * unknown one. Runs have no index of their own: they are searched for in the conversations that
 * hold them.
 */
import type { Lives } from '../lives'
import { Actions, type DatabaseActions } from './actions'
import { Conversation } from './conversation'
import { Jobs } from './jobs'
import type { Run } from './run'
import { WorkflowRun } from './workflow'

/** All that the service keeps. */
export class Agents {
  readonly jobs = new Jobs()
  readonly actions: Actions
  readonly #conversations = new Map<string, Conversation>()
  readonly #workflows = new Map<string, { readonly person: string; readonly run: WorkflowRun }>()
  /** Requests that were cancelled before they came. */
  readonly #cancelledAhead = new Set<string>()

  constructor(
    readonly lives: Lives,
    databaseActions?: DatabaseActions,
  ) {
    this.actions = new Actions(databaseActions)
  }

  conversation(id: string, person: string): Conversation | undefined {
    const found = this.#conversations.get(id)
    return found?.person === person ? found : undefined
  }

  /** Undefined when the id belongs to somebody else. */
  openConversation(id: string, person: string, isKept: boolean): Conversation | undefined {
    // Ids are shared by all people, so a known one is never opened anew. For an existing
    // conversation `isKept` is ignored.
    const known = this.#conversations.get(id)
    if (known) return known.person === person ? known : undefined
    const opened = new Conversation(id, person, isKept, this.lives)
    this.#conversations.set(id, opened)
    return opened
  }

  /**
   * A resumed turn gets a new run under the same request id, so the last match is the current one.
   */
  run(requestId: string, person: string): Run | undefined {
    return this.#runsOf(person).findLast(({ facts }) => facts.requestId === requestId)
  }

  execution(id: string, person: string): Run | undefined {
    return this.#runsOf(person).find(({ operationId }) => operationId === id)
  }

  #runsOf(person: string): Run[] {
    return [...this.#conversations.values()].filter((one) => one.person === person).flatMap(({ runs }) => runs)
  }

  /**
   * Looks through everybody's conversations, unlike `run`, because it asks whether the id is in
   * use at all.
   */
  isTaken(requestId: string): boolean {
    return [...this.#conversations.values()].some(({ runs }) => runs.some(({ facts }) => facts.requestId === requestId))
  }

  cancelAhead(requestId: string, person: string): void {
    this.#cancelledAhead.add(`${person} ${requestId}`)
  }

  /**
   * Asking does not remove the entry, so the answer stays true.
   */
  wasCancelledAhead(requestId: string, person: string): boolean {
    return this.#cancelledAhead.has(`${person} ${requestId}`)
  }

  startWorkflow(person: string, workflow: string, inputs: unknown): WorkflowRun {
    const run = new WorkflowRun(workflow, inputs, this.lives)
    this.#workflows.set(run.id, { person, run })
    return run
  }

  workflow(id: string, person: string): WorkflowRun | undefined {
    const found = this.#workflows.get(id)
    return found?.person === person ? found.run : undefined
  }
}
