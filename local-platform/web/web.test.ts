import { Transformer } from '@napi-rs/image'
import { describe, expect, test } from 'vitest'
import { digestOf, newSecret } from '../auth/secrets'
import { DEMO_APPS, DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '../demo'
import { askAuth, posting, told } from '../testing/clients'
import { sharedPlatform } from '../testing/shared-platform'
import { Visitor } from '../testing/visitor'

const platform = await sharedPlatform()
const { control } = platform
const { web, chat } = platform.settings
const { ada, ben, cleo } = DEMO_PEOPLE
const northwind = platform.origin('northwind')

const custody = (visitor: Visitor, action: string, body: object) =>
  told(visitor.fetch(`${web}/api/auth/custody/${action}`, posting(body, { 'x-orvek-session-custody': '1' })))
const askApps = (visitor: Visitor, path: string, init?: RequestInit) =>
  told(visitor.fetch(`${web}/api/company-app/${path}`, init))

async function signedIn(person: { email: string; password: string }) {
  const visitor = new Visitor(platform)
  expect((await custody(visitor, 'password', person)).status).toBe(200)
  return visitor
}

async function land(visitor: Visitor, code: string, verifier: string) {
  const headers = { 'x-orvek-company-app': 'land' }
  const answer = await visitor.fetch(`${web}/api/company-app/land?${new URLSearchParams({ code, verifier })}`, {
    headers,
  })
  return [answer.status, answer.headers.get('x-orvek-company-app')]
}

describe('custody', () => {
  test('a new account is confirmed by its newest code, once', async () => {
    const [visitor, person] = [new Visitor(platform), { email: 'dora@mail.example', password: 'long enough' }]
    await askAuth(platform, '/signup', person)
    expect(await custody(visitor, 'password', person)).toMatchObject({
      status: 400,
      body: { code: 'email_not_confirmed' },
    })
    const token = (await control.mails(person.email))[0]?.code ?? ''
    expect((await visitor.open(`${web}/mail`)).text).toContain(token)
    const verify = (type: string) => custody(visitor, 'verify-otp', { email: person.email, token, type })
    expect(await verify('recovery')).toMatchObject({ status: 403, body: { code: 'otp_expired' } })
    expect(await verify('signup')).toMatchObject({ status: 200, body: { session: { user: { email: person.email } } } })
    expect((await verify('signup')).status).toBe(403)
  })

  test('a password is reset', async () => {
    const [visitor, person] = [new Visitor(platform), await control.addPerson()]
    const update = (password: string) => custody(visitor, 'update-user', { attributes: { password } })
    expect((await update('a new password')).status).toBe(401)
    await askAuth(platform, '/recover', person)
    await custody(visitor, 'verify-otp', {
      email: person.email,
      type: 'recovery',
      token: (await control.mails(person.email))[0]?.code,
    })
    expect(await update('short')).toMatchObject({ status: 422, body: { code: 'weak_password' } })
    expect((await update('a new password')).status).toBe(200)
    expect(await custody(visitor, 'password', person)).toMatchObject({
      status: 400,
      body: { code: 'invalid_credentials' },
    })
    await signedIn({ ...person, password: 'a new password' })
  })

  test('a long session lies in chunks, and a short one takes them away', async () => {
    const person = await control.addPerson()
    await control.sql(`update auth.users set name = repeat('x', 1500) where id = $1`, [person.id])
    const visitor = await signedIn(person)
    const names = async () => (await visitor.jar.getCookies(web)).map(({ key }) => key).sort()
    expect(await names()).toEqual(['sb-orvek-auth-v2.0', 'sb-orvek-auth-v2.1', 'sb-orvek-auth-v2.2'])
    expect((await askApps(visitor, 'apps?mine=1')).status).toBe(200)
    await custody(visitor, 'password', ada)
    expect(await names()).toEqual(['sb-orvek-auth-v2'])
  })

  test('a cookie whose token has expired is renewed', async () => {
    await control.setLives({ accessToken: -1 })
    const visitor = await signedIn(ada)
    await control.reset()
    await askApps(visitor, 'apps?mine=1')
    const [cookie] = await visitor.jar.getCookies(web)
    const { access_token } = JSON.parse(Buffer.from(cookie?.value.replace('base64-', '') ?? '', 'base64url').toString())
    expect((await askAuth(platform, '/user', undefined, access_token)).status).toBe(200)
  })
})

describe('connect, hand and land', () => {
  const verifier = newSecret()
  const asked = { challenge: digestOf(verifier), scheme: 'vivazevora' }
  const connect = (changes = {}) => `${web}/app/connect?${new URLSearchParams({ account: '1', ...asked, ...changes })}`
  const hand = (visitor: Visitor, body: object) =>
    askApps(visitor, 'hand', posting(body, { 'x-orvek-company-app': 'hand' }))

  test.each([{}, { provider: 'github' }])('the browser’s code lands once, with its verifier (%j)', async (changes) => {
    const link = await new Visitor(platform).signIn(connect(changes), ben)
    const code = link.replace('vivazevora://signed-in?code=', '')
    const profile = new Visitor(platform)
    expect(await land(profile, code, newSecret())).toEqual([400, 'refused'])
    expect(await land(profile, code, verifier)).toEqual([200, 'signed-in'])
    expect(await land(profile, code, verifier)).toEqual([410, 'expired'])
    expect((await profile.open(chat)).text).toContain('Hello Ben')
  })

  test.each(['https', 'javascript', 'a"b'])('no code goes to the scheme %s', async (scheme) => {
    expect((await (await signedIn(ada)).open(connect({ scheme }))).status).toBe(400)
  })

  test.each([
    ['none', false],
    ['cross-site', true],
    ['same-site', true],
  ])('a browser that says "%s" is asked who is there before it gets a code: %s', async (site, isAsked) => {
    const browser = await signedIn(ben)
    const authorization = {
      client_id: platform.settings.oauthClientId,
      redirect_uri: 'http://localhost:22270/auth/callback',
      response_type: 'code',
      code_challenge: asked.challenge,
      code_challenge_method: 'S256',
    }
    const addresses = [connect(), `${web}/oauth/consent?${new URLSearchParams(authorization)}`]
    const pages = addresses.map((address) => browser.fetch(address, { headers: { 'sec-fetch-site': site } }))
    const texts = await Promise.all(pages.map(async (page) => (await page).text()))
    expect(texts.map((text) => text.includes('type="password"'))).toEqual([isAsked, isAsked])
  })

  test('a hand gives an app a session of its own', async () => {
    const [account, profile] = [await signedIn(ben), new Visitor(platform)]
    expect((await hand(account, {})).status).toBe(400)
    expect((await hand(profile, { ...asked, app: DEMO_APPS.orderDesk.id })).status).toBe(401)
    expect((await hand(account, { ...asked, app: DEMO_APPS.fieldNotes.id })).status).toBe(403)
    const code = async () => (await hand(account, { ...asked, app: DEMO_APPS.orderDesk.id })).body.code
    await land(profile, await code(), verifier)
    await control.setLives({ signInCode: -1 })
    expect(await land(profile, await code(), verifier)).toEqual([410, 'expired'])
    await account.open(`${web}/api/org-space/carry/sign-out`)
    expect([(await askApps(account, 'apps?mine=1')).status, (await askApps(profile, 'apps?mine=1')).status]).toEqual([
      401, 200,
    ])
  })
})

describe('apps', async () => {
  const [asAda, asBen, asCleo] = await Promise.all([signedIn(ada), signedIn(ben), signedIn(cleo)])
  const nobody = new Visitor(platform)

  test('each person has their list', async () => {
    expect((await askApps(asBen, 'apps?mine=1')).body.apps).toMatchObject([
      { id: 'order-desk', section: 'shared' },
      { id: 'shift-planner', section: 'yours' },
    ])
    expect((await askApps(asCleo, 'apps?mine=1')).body).toMatchObject({
      apps: [],
      suggested: [],
      starters: [{ key: 'starter:checklist' }],
    })
  })

  test('only a company’s apps are told to those who were not given them', async () => {
    const statuses = (id: string) =>
      Promise.all([nobody, asBen, asAda].map(async (visitor) => (await askApps(visitor, `apps/${id}`)).status))
    expect(await statuses(DEMO_APPS.fieldNotes.id)).toEqual([404, 404, 200])
    expect(await statuses(DEMO_APPS.northwindHome.id)).toEqual([200, 200, 200])
    expect((await askApps(nobody, `apps?company=${new URL(northwind).host}`)).body.apps).toEqual([
      { id: 'northwind-home', kind: 'company' },
      { id: 'northwind-team', kind: 'workspace' },
    ])
    expect((await asBen.open(`${web}/apps/${DEMO_APPS.fieldNotes.id}`)).text).toContain('data-refusal-status="denied"')
  })

  test.each(Object.values(DEMO_APPS))(
    '$name starts, and its pages lie inside its places',
    async ({ id, startPage }) => {
      await control.setLives({ slowPage: 0 })
      const visitor = id === DEMO_APPS.shiftPlanner.id ? asBen : await signedIn(ada)
      const { start, inside, always_allowed } = (await askApps(visitor, `apps/${id}`)).body
      const first = await visitor.open(start)
      expect([first.address, first.status]).toEqual([start, startPage === 'refused' ? 403 : 200])
      const links = [...(/<nav>.*<\/nav>/s.exec(first.text)?.[0] ?? '').matchAll(/href="([^"]+)"/g)].map(
        ([, path = '']) => new URL(path, start).href,
      )
      for (const link of links) expect((await visitor.open(link)).status).toBe(200)
      const places = [...inside, ...always_allowed].map(({ origin, prefix }) => origin + prefix)
      expect([...first.hops, ...links].filter((address) => !places.some((place) => address.startsWith(place)))).toEqual(
        [],
      )
    },
  )

  test('a suggestion is taken by the person it is offered to', async () => {
    const take = (visitor: Visitor) => askApps(visitor, 'apps', posting({ suggestion: DEMO_APPS.expenses.suggestion }))
    expect(await take(asBen)).toEqual({ status: 404, body: { error: expect.any(String) } })
    expect((await take(asAda)).body).toEqual({ id: 'expenses' })
    expect((await askApps(asAda, 'apps?mine=1')).body.apps).toContainEqual(
      expect.objectContaining({ id: 'expenses', section: 'yours' }),
    )
  })

  test('a made app is its maker’s, and can be changed and taken down', async () => {
    const maker = await signedIn(await control.addPerson())
    const made = await maker.open(`${web}/make/app`, { name: '<b>Mine' })
    expect(made.text).toContain('&lt;b&gt;Mine')
    const id = made.address.replace(`${web}/app/`, '')
    await control.changeApp(id, { name: 'Renamed' })
    expect((await askApps(maker, `apps/${id}`)).body).toMatchObject({ name: 'Renamed', revision: '2', company: null })
    await control.changeApp(id, { published: false })
    expect((await askApps(maker, `apps/${id}`)).status).toBe(404)
  })
})

describe('company sites', () => {
  test('the session is carried again when the check’s cookie is gone, and a sign-out ends it on both hosts', async () => {
    const visitor = new Visitor(platform)
    expect((await visitor.open(`${northwind}/workspace`)).text).toContain('data-org-space-sign-in')
    await custody(visitor, 'password', ada)
    expect((await visitor.open(`${northwind}/workspace`)).text).toContain('data-org-space-sign-in')
    await visitor.jar.setCookie('orvek_carry_checked=; Path=/; Max-Age=0', northwind)
    expect((await visitor.open(`${northwind}/workspace`)).text).toContain(`data-signed-in-as="${ada.email}"`)
    expect((await visitor.open(`${northwind}/api/org-space/carry/out`)).hops).toEqual([
      `${northwind}/api/org-space/carry/out`,
      `${web}/api/org-space/carry/sign-out`,
      `${web}/signed-out`,
    ])
    expect((await visitor.open(`${northwind}/workspace`)).text).toContain('data-org-space-sign-in')
  })

  test('nothing leads a signed-in browser to a stranger', async () => {
    const visitor = await signedIn(ada)
    expect((await visitor.open(`${web}/api/org-space/carry?to=https://stranger.example/`)).status).toBe(400)
    expect((await visitor.open(`${web}/sign-in?next=//stranger.example/`)).address).toBe(`${web}/`)
    expect((await visitor.fetch(`${web}/make/app`, { method: 'POST', headers: { origin: northwind } })).status).toBe(
      403,
    )
  })
})

test('the account pages lead from sign-up and from a forgotten password to the person’s apps', async () => {
  const email = 'eli@mail.example'
  for (const first of ['/sign-up', '/forgot-password']) {
    const visitor = new Visitor(platform)
    const second = await visitor.open(web + first, { email, password: 'long enough' })
    const code = (await control.mails(email))[0]?.code ?? ''
    expect((await visitor.open(second.address, { email, code: 'wrong', password: 'long enough' })).text).toContain(
      'wrong or too old',
    )
    expect((await visitor.open(second.address, { email, code, password: 'long enough' })).text).toContain(
      `Signed in as ${email}`,
    )
  }
})

test('a client opens what a portal links to, and nothing of other clients', async () => {
  const visitor = await signedIn(cleo)
  const idOf = async (statement: string) => (await control.sql<{ id: string }>(statement))[0]?.id
  const record = (name: string) => idOf(`select id from store.records where data ->> 'name' = '${name}'`)
  const file = (name: string) => idOf(`select id from store.record_files where name = '${name}'`)
  const portal = `${web}/portal/c/harbor-clients`
  const opened = async (address: string) => {
    const { status, text } = await visitor.open(address)
    return [status, /<h1>(.*?)<\/h1>/.exec(text)?.[1]]
  }
  expect([
    await opened(portal),
    await opened(`${portal}/r/${await record('Summer berth')}`),
    await opened(`${portal}/r/${await record('Crane hire')}`),
    await opened(`${portal}/r/'`),
    await opened(`${web}/files/f/${await file('Rigging.jpg')}`),
    await opened(`${web}/files/f/${await file('Keel of Tomas.jpg')}`),
    await opened(`${web}/files/f/${await file('Estimate for the yard only.pdf')}`),
    await opened(`${web}/portal/c/somebody`),
    await opened(`${web}/b/harbor`),
    await opened(`${web}/hub`),
  ]).toEqual([
    [200, 'Your boat with us'],
    [200, 'Summer berth'],
    [404, 'Nothing here'],
    [404, 'Nothing here'],
    [200, 'Rigging.jpg'],
    [404, 'Nothing here'],
    [404, 'Nothing here'],
    [404, 'Nothing here'],
    [200, 'Book a launch'],
    [200, 'Hub'],
  ])
  expect((await new Visitor(platform).open(portal)).address).toContain('/sign-in?next=')
})

test('what a company has placed on its site opens, also under its home page and its workspace', async () => {
  const placed = await control.sql<{ path: string; isPublic: boolean }>(
    `select section.path || '/' || placement.slug as path, section.audience = 'public' as "isPublic"
     from site.placements placement join site.sections section on section.id = section_id
       join iam.organizations organization on organization.id = organization_id
     where organization.slug = 'northwind' and item_kind <> 'space'`,
  )
  const statuses = async (visitor: Visitor, paths: readonly { path: string }[]) =>
    Promise.all(paths.map(async ({ path }) => [path, (await visitor.open(northwind + path)).status]))
  const forAll = placed.filter(({ isPublic }) => isPublic)
  expect(forAll.map(({ path }) => path)).toContain('/forms/offer')
  const opened = (paths: readonly { path: string }[]) => paths.map(({ path }) => [path, 200])
  expect(await statuses(await signedIn(ada), placed)).toEqual(opened(placed))
  expect(await statuses(await signedIn(cleo), forAll)).toEqual(opened(forAll))
})

test('the quick Order Desk shows the rows of the compiled one, which count back from today', async () => {
  const [changed] = await control.sql<{ age: number }>(
    `update store.records set data = data || '{"name": "Order <last>"}'
     where table_id = $1 and data ->> 'name' = 'Order 12500' returning now()::date - (data ->> 'ordered_on')::date as age`,
    [DEMO_TABLES.orders.id],
  )
  expect(changed?.age).toBeLessThan(2)
  const [applet] = await control.sql<{ id: string }>("select id from app.definition where slug = 'order-desk'")
  for (const named of ['order-desk', applet?.id]) {
    const { text } = await (await signedIn(ada)).open(`${web}/apps/${named}`)
    expect(text).toMatch(/Order &lt;last&gt;.*>Open<.*€/s)
  }
})

test('a member opens the tables of her organizations, and a client none', async () => {
  const address = `${web}/data/${DEMO_TABLES.orders.id}`
  const opened = [(await signedIn(ada)).open(address), (await signedIn(cleo)).open(address)]
  expect((await Promise.all(opened)).map(({ status }) => status)).toEqual([200, 404])
})

test('a company’s mark has its letters', async () => {
  const mark = await platform.fetch(`${web}/api/company-app/icon/old-mill/64`)
  const pixels = await new Transformer(await mark.bytes()).rawPixels()
  expect(pixels.includes(Buffer.from([255, 255, 255]))).toBe(true)
})

test('the chat greets the person beside the app, in the colours and for the company that it was given', async () => {
  const visitor = await signedIn(ada)
  await visitor.jar.setCookie(`orvek-active-org=${ada.id}:${DEMO_ORGANIZATIONS.harbor.id}`, chat)
  await visitor.jar.setCookie('theme=dark', chat)
  expect((await visitor.open(`${chat}/?app=order-desk`)).text).toMatch(
    /color-scheme: dark.*Harbor &amp; Pine.*Hello Ada, ask me about Order Desk/s,
  )
})

test.each([
  ['/icons/parcel.png', { format: 'png', width: 512, height: 512 }, null],
  ['/icons/chart.webp', { format: 'webp', width: 512, height: 512 }, null],
  ['/icons/wide.png', { width: 1536, height: 512 }, null],
  ['/icons/broken.png', undefined, null],
  ['/api/company-app/icon/old-mill/192', { width: 192, height: 192 }, 'mark'],
  ['/api/company-app/icon/harbor/64', { width: 64, height: 64 }, 'picture'],
])('%s', async (path, facts, kind) => {
  const answer = await platform.fetch(web + path)
  const read = await new Transformer(await answer.bytes()).metadata().catch(() => undefined)
  expect({ status: answer.status, kind: answer.headers.get('x-orvek-icon'), read }).toMatchObject({
    status: 200,
    kind,
    read: facts,
  })
})
