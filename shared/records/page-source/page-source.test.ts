/*
 * Runs the page's data source against a scripted database and checks when a call goes out, waits
 * or is answered without being sent. Sign-ins are played by changing a token and reloading the
 * custody store. The tests that depend on the length of the wait stop the clock and move it by
 * hand.
 */
import { custodyStoreOf } from '@quendal/auth/custody'
import { tokenFor } from '@quendal/auth/testing/tokens'
import { scriptedDb, wireError } from '@quendal/data/testing/scripted-db'
import { type CaptureFilter, SET_CAPTURE_FILTER } from '@quendal/data/wire/capture-filter'
import { expect, test, vi } from 'vitest'
import { stopClock } from '../testing/clock'
import { recordsDataSourceFor, SESSION_WAIT_MS } from '.'

function signedOutPage() {
  // The client reads the token through a function, so a later change reaches it. The reload in
  // `become` is what makes the change heard.
  let token = ''
  const { client, sent } = scriptedDb(() => 'rows', { accessToken: () => token })
  async function become(next: string) {
    token = next
    await custodyStoreOf(client)?.reload()
  }
  return { client, sent, become, source: recordsDataSourceFor(client) }
}

test('each client has one data source for a schema, and only calls of the store wait for a session', async () => {
  const { client, source } = signedOutPage()
  expect(recordsDataSourceFor(client, 'custom')).toBe(source)
  // Nobody is signed in here, so a call that went through the session check would give null data
  // instead of rows.
  expect((await recordsDataSourceFor(client, 'iam').rpc('my_orgs')).data).toBe('rows')
})

test('without a session nothing is sent, after the wait', async () => {
  stopClock()
  const { source, sent } = signedOutPage()
  const answered = vi.fn()
  source.rpc('views').then(answered)
  // The wait ends exactly at its limit: at 2999 ms there is no answer yet, at 3000 ms the timer
  // resolves to false.
  await vi.advanceTimersByTimeAsync(SESSION_WAIT_MS - 1)
  expect(answered).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  const message = 'Nobody is signed in, so there is nothing to read.'
  expect(answered).toHaveBeenCalledWith({
    data: null,
    error: { code: '42501', message, hint: 'Sign in, then try again.', details: null },
  })
  expect(sent).toEqual([])
})

test('a sign-in during the wait sends the call at once', async () => {
  stopClock()
  const { source, become } = signedOutPage()
  const answer = source.rpc('views')
  await vi.advanceTimersByTimeAsync(10)
  await become(tokenFor('ada'))
  // A timer count of 0 shows that the wait's timeout was cleared, not merely outrun.
  expect({ data: (await answer).data, timers: vi.getTimerCount() }).toEqual({ data: 'rows', timers: 0 })
})

test('a sign-out ends the wait and the listening; a session that cannot be read holds nothing up', async () => {
  stopClock()
  const unsubscribe = vi.fn()
  // The first call finds no session and goes on to listen. The second finds reading the session
  // rejected, which counts as perhaps signed in, so it is sent without listening.
  const auth = {
    getSession: vi
      .fn()
      .mockResolvedValueOnce({ data: { session: null } })
      .mockRejectedValue(new Error('locked')),
    onAuthStateChange(listener: (event: string, session: null) => void) {
      // The event fires before the subscription is returned. The wait is then already settled, yet
      // it must still unsubscribe.
      listener('SIGNED_OUT', null)
      return { data: { subscription: { unsubscribe } } }
    },
  }
  const client = { schema: scriptedDb(() => 'rows').client.schema, auth }
  expect((await recordsDataSourceFor(client).rpc('views')).error?.code).toBe('42501')
  expect(unsubscribe).toHaveBeenCalledOnce()
  expect((await recordsDataSourceFor(client).rpc('views')).data).toBe('rows')
})

test('a listener hears sessions arrive, not leave, and nothing once it has stopped', async () => {
  const { source, become } = signedOutPage()
  const [heard, stopped] = [vi.fn(), vi.fn()]
  source.onSession?.(stopped)()
  source.onSession?.(heard)
  // The session module is imported lazily, so the subscription may not exist until the import
  // settles. A sign-in before that could go unheard.
  await vi.dynamicImportSettled()
  await become(tokenFor('ada'))
  await become('')
  expect(heard).toHaveBeenCalledExactlyOnceWith()
  expect(stopped).not.toHaveBeenCalled()
})

test("a capturing host is told which failures are the caller's answers", async () => {
  const filters: CaptureFilter[] = []
  const { client } = scriptedDb()
  const schema = (name: string) => ({
    ...client.schema(name),
    rpc: (door: string) =>
      Object.assign(client.schema(name).rpc(door), {
        // Stands in for a host that captures failures: it keeps the filter installed on the
        // request.
        [SET_CAPTURE_FILTER]: (filter: CaptureFilter) => filters.push(filter),
      }),
  })
  // This client has no auth, so whether somebody is signed in cannot be told and the call is not
  // held back.
  await recordsDataSourceFor({ schema }).rpc('views', {}, { allowRefusal: true, allowAbsentDoor: true })
  // The filter returns true for a failure to be filed. The two codes excused by the options drop
  // out and the others remain.
  const filed = ['42501', 'PGRST202', '02000', ''].filter((code) => filters.at(-1)?.(wireError({ code })))
  expect(filed).toEqual(['02000', ''])
})
