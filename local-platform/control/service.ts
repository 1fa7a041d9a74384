/*
 * Carries out control calls on the platform's services and its traffic. A posted call goes from
 * `controlHost` to `callControl`, which picks the method by name, while `answerOf` turns the
 * result or the error into an answer. `createControl` makes the methods themselves; some of them
 * change shared objects such as `lives` in place.
 */
import { Hono } from 'hono'
import { newSecret } from '../auth/secrets'
import { USUAL_LIVES } from '../lives'
import type { Services } from '../services'
import type { Control, ControlAnswer, ControlCall } from './contract'
import type { Traffic } from './traffic'

export function createControl(
  { database, catalog, lives, mails, people, sessions, apps, redirectUris }: Services,
  traffic: Traffic,
): Control {
  return {
    addFault: async (fault) => traffic.addFault(fault),
    clearFaults: async () => traffic.clearFaults(),
    release: async () => traffic.release('go-on'),
    requests: async (match) => traffic.requests(match ?? {}),
    clearRequests: async () => traffic.clearRequests(),
    // Assigned into the same object, not replaced, so whoever holds `lives` sees the change. Lives
    // that aren't named keep their value.
    setLives: async (changed) => void Object.assign(lives, changed),
    allowRedirect: async (address) => void redirectUris.add(address),
    async reset() {
      // Cut, not let go, so that held work is never done. Rows, sessions and added redirect
      // addresses stay.
      traffic.release('cut')
      traffic.clearFaults()
      traffic.clearRequests()
      Object.assign(lives, USUAL_LIVES)
    },
    mails: (to) => mails.list(to),
    // The catalog is forgotten after every statement, failed ones too, because any of them may
    // have changed the schema.
    sql: <Row>(statement: string, parameters?: readonly unknown[]) =>
      database.rows<Row>(statement, parameters ?? []).finally(() => catalog.forget()),
    async session({ email }, life) {
      const person = await people.withEmail(email)
      if (!person) throw new Error(`Nobody has the address ${email}.`)
      return sessions.begin(person.id, life)
    },
    async addPerson(options) {
      // A random address lets tests add people without agreeing on names. The password is made
      // here so that it can be handed back in plain text.
      const [email, password] = [`guest-${crypto.randomUUID().slice(0, 8)}@mail.example`, newSecret()]
      const person = await people.register(email, password)
      if (!person) throw new Error(`The address ${email} is taken.`)
      // Only an explicit `false` leaves the address unconfirmed; `{}` or no options confirm it.
      if (options?.confirmed !== false) await people.confirm(email)
      return { id: person.id, name: person.name, email, password }
    },
    changeApp: (id, change) => apps.change(id, change),
  }
}

export function callControl(control: Partial<Control>, { name, parameters }: ControlCall): Promise<unknown> {
  // The name comes from outside, so only the object's own methods count. A plain lookup would also
  // find inherited ones such as `toString`.
  const called = Object.hasOwn(control, name) ? control[name as keyof Control] : undefined
  if (!called) throw new Error('There is no such control.')
  return Reflect.apply(called, control, parameters)
}

/**
 * Takes a function and not a promise, so that what `work` throws before its first await, such as
 * an unknown control's name, becomes an answer too.
 */
export async function answerOf(work: () => Promise<unknown>): Promise<ControlAnswer> {
  try {
    return { value: await work() }
  } catch (error) {
    return { error: error instanceof Error ? error.message : String(error) }
  }
}

export function controlHost(control: Control) {
  return new Hono().post('/', async (c) => {
    // Browsers name the page that posts. No page may run SQL here.
    if (c.req.header('origin')) return c.json({ error: 'Pages may not control the platform.' }, 403)
    // A failed call is also sent with status 200; the client tells it by `error`. The body is
    // parsed inside the work, so malformed JSON gets an answer of the same form.
    return Response.json(await answerOf(async () => callControl(control, await c.req.json())))
  })
}
