import { messageOf } from '@quendal/kit/message-of'
import { fieldOf } from '@quendal/kit/unknown-value'
import { DEMO_ACTIONS, type DemoAction } from '../demo'

type Answer = { readonly status: number; readonly body: object }

/** The actions that only a platform with a database has. They see and write what the person may. */
export interface DatabaseActions {
  /** Finds the table with the saved answers of a kind. */
  kindTable(person: string, appletId: string, alias: string): Promise<object | null>
  /** Answers the row as it is then. What the database refuses is thrown. */
  write(person: string, action: RowAction, input: unknown): Promise<object>
}

const ROW_ACTIONS = [
  'project.create',
  'project.update',
  'project.delete',
  'task.create',
  'task.update',
  'task.delete',
] as const
type RowAction = (typeof ROW_ACTIONS)[number]

interface Request {
  readonly person: string
  readonly name: string
  readonly input: unknown
  /** Two requests with one key are one. */
  readonly key: string | undefined
}

const refused = (status: number, code: string, message: string, more?: object): Answer => ({
  status,
  body: { code, message, ...more },
})

/** Carries out the server's actions, and remembers what it has done. */
export class Actions {
  readonly #answers = new Map<string, Promise<Answer>>()
  readonly #operations = new Map<string, { readonly person: string; readonly output: object }>()
  #done = 0

  constructor(private readonly database?: DatabaseActions) {}

  run(request: Request): Promise<Answer> {
    const { person, name, key } = request
    if (!key) return this.#carryOut(request)
    const once = JSON.stringify([person, name, key])
    const answer = this.#answers.get(once) ?? this.#carryOut(request)
    this.#answers.set(once, answer)
    // Nothing has come of a refusal, so the next try counts anew.
    void answer.then(({ status }) => status >= 400 && this.#answers.delete(once))
    return answer
  }

  async #carryOut({ person, name, input }: Request): Promise<Answer> {
    if (name === 'applet.source.kind_table') return this.#openKindTable(person, input)
    const rowAction = ROW_ACTIONS.find((action) => action === name)
    if (rowAction && this.database) return this.#write(this.database, person, rowAction, input)
    const action = Object.hasOwn(DEMO_ACTIONS, name) ? DEMO_ACTIONS[name] : undefined
    if (!action) return refused(404, 'action_not_found', `There is no action called "${name}".`)
    const missing = action.needs.filter((need) => !fieldOf(input, need.name))
    if (missing.length > 0) {
      const labels = missing.map(({ label }) => label).join(', ')
      return refused(422, 'inputs_required', `This still needs: ${labels}.`, { missing })
    }
    return { status: 200, body: this.#do(action, person, input) }
  }

  #do({ ends, says }: DemoAction, person: string, input: unknown): object {
    const id = crypto.randomUUID()
    if (ends === 'approval') return { status: 'queued', approval_id: id }
    if (ends === 'page') return { status: 'client', client: { action: 'navigate', input } }
    this.#done += 1
    // The number shows whether something was done twice.
    const output = { id, number: this.#done }
    if (ends === 'now') return { status: 'done', message: says, receipts: [], output }
    this.#operations.set(id, { person, output })
    return { status: 'started', message: says, started: { request_id: id, link_kind: 'action', link_id: id } }
  }

  async #openKindTable(person: string, input: unknown): Promise<Answer> {
    const [appletId, alias] = ['applet_id', 'alias'].map((name) => String(fieldOf(input, name) ?? ''))
    const output = await this.database?.kindTable(person, appletId ?? '', alias ?? '')
    if (!output) return refused(422, 'not_found', 'There is no table with these answers yet.')
    return { status: 200, body: { status: 'done', message: '', receipts: [], output } }
  }

  async #write({ write }: DatabaseActions, person: string, action: RowAction, input: unknown): Promise<Answer> {
    try {
      const output = await write(person, action, input)
      return { status: 200, body: { status: 'done', message: '', receipts: [], output } }
    } catch (failure) {
      return refused(422, 'not_saved', messageOf(failure))
    }
  }

  outputOf(requestId: string, person: string): object | undefined {
    const operation = this.#operations.get(requestId)
    return operation?.person === person ? operation.output : undefined
  }
}
