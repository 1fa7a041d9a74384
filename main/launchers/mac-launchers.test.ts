import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { MacLaunchers, macHost } from '.'
import { launcherWorld } from './testing/launcher-world'

test('a launcher is a signed and registered bundle, with a stamp', async () => {
  const { launchers, app, host, tools, bundles } = launcherWorld()
  const name = '..R&D: <"A">\u0007'
  expect(await launchers.ensure({ ...app('crm', name), form: 'built' })).toBe(true)
  expect(bundles()).toEqual(['R&D  <"A">.app'])
  const bundle = join(host.launchersDir, 'R&D  <"A">.app')
  const read = (path: string) => readFileSync(join(bundle, 'Contents', path), 'utf8')
  expect(read('Info.plist')).toContain(
    '<dict>\n  <key>CFBundleIdentifier</key>\n  <string>com.x.app-crm</string>\n' +
      '  <key>CFBundleName</key>\n  <string>..R&amp;D: &lt;&quot;A&quot;&gt;</string>\n',
  )
  expect(read('Resources/icon.icns').split('\n')).toHaveLength(10)
  expect(tools.runs.slice(-4).map((run) => run.slice(0, 4))).toEqual([
    ['sips', '-z', '1024', '1024'],
    ['iconutil', '-c', 'icns', expect.stringMatching(/icon\.iconset$/)],
    ['codesign', '--force', '-s', '-'],
    ['lsregister', '-f', bundle],
  ])
  const link = 'vivazevora://open?app=crm&form=built'
  const stamp = { version: '1.0', name, bundle, icon: '4:3135069', link, realBundle: "/Ada's/My Orvek.app" }
  expect(readFileSync(launchers.stampFile('app-crm'), 'utf8')).toBe(`${JSON.stringify(stamp)}\n`)
})

test('its script opens the link in this copy, else in any with its id, and runs nothing of the name', async () => {
  const { launchers, app, folder } = launcherWorld()
  await launchers.ensure({ ...app('crm', 'CRM\necho evil'), form: 'built' })
  writeFileSync(join(folder, 'open'), '#!/bin/sh\nprintf "%s|" "$@"\ntest "$1" = -b\n', { mode: 0o755 })
  const script = `${launchers.existing('app-crm')}/Contents/MacOS/launch`
  const link = 'vivazevora://open?app=crm&form=built'
  expect(execFileSync(script, { env: { PATH: folder } }).toString()).toBe(
    `-a|/Ada's/My Orvek.app|${link}|-b|com.x|${link}|`,
  )
})

test('two asks at once make one launcher, and an unchanged one runs no tool', async () => {
  const { launchers, app, tools } = launcherWorld()
  expect(await Promise.all([launchers.ensure(app()), launchers.ensure(app())])).toEqual([true, false])
  expect(await launchers.ensure(app())).toBe(false)
  expect(tools.runs).toHaveLength(13)
})

test.for(['version', 'application', 'name', 'form', 'icon', 'bundle', 'stamp'] as const)(
  'a changed %s makes it again',
  async (change) => {
    const { launchers, app, host, bundles } = launcherWorld()
    await launchers.ensure(app())
    if (change === 'icon') writeFileSync(app().iconPng, 'fact')
    if (change === 'bundle') rmSync(join(host.launchersDir, 'crm.app'), { recursive: true })
    if (change === 'stamp') writeFileSync(launchers.stampFile('app-crm'), '{')
    const next = new MacLaunchers({
      ...host,
      ...(change === 'version' && { version: '2.0' }),
      ...(change === 'application' && { realBundle: '/Moved.app' }),
    })
    const asked = {
      ...app('crm', change === 'name' ? '' : 'crm'),
      ...(change === 'form' && { form: 'built' as const }),
    }
    expect({ ensure: await next.ensure(asked), current: next.current(asked) }).toEqual({ ensure: true, current: true })
    expect(bundles()).toEqual([change === 'name' ? 'App.app' : 'crm.app'])
  },
)

test('a face drawn while the tools run leaves the launcher out of date', async () => {
  const { launchers, app, tools } = launcherWorld()
  tools.during = (program) => void (program === 'codesign' && writeFileSync(app().iconPng, 'newer'))
  await launchers.ensure(app())
  expect(launchers.current(app())).toBe(false)
})

test.for([
  ['the icon is missing', /^the launcher's icon .*face\.png does not exist$/],
  ['sips draws nothing', /^sips drew no icon_512x512@2x\.png from .*face\.png$/],
  ['codesign fails', /^no$/],
] as const)('when %s, the launcher that was there stays', async ([fault, message]) => {
  const { launchers, app, tools, bundles } = launcherWorld()
  await launchers.ensure(app())
  if (fault === 'the icon is missing') rmSync(app().iconPng)
  tools.during = (program, args) => {
    if (fault === 'codesign fails' && program === 'codesign') throw new Error('no')
    return fault !== 'sips draws nothing' || args[1] !== '1024'
  }
  await expect(launchers.ensure({ ...app(), form: 'built' })).rejects.toThrow(message)
  expect({ bundles: bundles(), link: launchers.stamp('app-crm')?.link }).toEqual({
    bundles: ['crm.app'],
    link: 'vivazevora://open?app=crm',
  })
  const iconSets = tools.runs.filter(([program]) => program === 'sips').map((run) => dirname(run.at(-1) ?? ''))
  expect(iconSets.filter(existsSync)).toEqual([])
})

test('the launch services fail neither a make nor a removal', async () => {
  const { launchers, app, tools, bundles } = launcherWorld()
  tools.during = (program) => (program === 'lsregister' ? Promise.reject(new Error('no')) : true)
  expect(await launchers.ensure(app())).toBe(true)
  await launchers.remove('app-crm')
  expect({ bundles: bundles(), launchers: launchers.keys() }).toEqual({ bundles: [], launchers: [] })
})

test.for(['sips', 'codesign', 'lsregister'])('a removal during %s wins, also over a make that waits', async (step) => {
  const { launchers, app, tools, bundles } = launcherWorld()
  let removal: Promise<void> | undefined
  tools.during = (program) => {
    if (program === step) removal ??= launchers.remove('app-crm')
  }
  expect(await Promise.all([launchers.ensure(app()), launchers.ensure(app())])).toEqual([false, false])
  await removal
  expect({ bundles: bundles(), launchers: launchers.keys() }).toEqual({ bundles: [], launchers: [] })
})

test('a launcher asked for right after its removal is there in the end', async () => {
  const { launchers, app, bundles } = launcherWorld()
  await Promise.all([launchers.ensure(app('a')), launchers.ensure(app('b'))])
  await Promise.all([launchers.removeAll([]), launchers.ensure(app('b'))])
  expect({ bundles: bundles(), launchers: launchers.keys() }).toEqual({ bundles: ['b.app'], launchers: ['app-b'] })
})

test('removing many covers launchers that are only being made, and ignores what the system leaves in the folder', async () => {
  const { launchers, app, host, bundles } = launcherWorld()
  await Promise.all([launchers.ensure(app('kept')), launchers.ensure(app('old'))])
  writeFileSync(join(host.dataRoot, '.DS_Store'), '')
  await Promise.all([launchers.ensure(app('new')), launchers.removeAllBut(['app-kept'])])
  expect(bundles()).toEqual(['kept.app'])
  await Promise.all([launchers.ensure(app('listed')), launchers.removeAll([])])
  expect(bundles()).toEqual([])
})

test('the quit ends a make at its next step, and waits until nothing of it is left', async () => {
  const { launchers, app, tools, bundles } = launcherWorld()
  tools.during = () => launchers.stop()
  const making = launchers.ensure(app())
  await launchers.settled()
  expect({ bundles: bundles(), runs: tools.runs.length }).toEqual({ bundles: [], runs: 1 })
  expect({ making: await making, ensure: await launchers.ensure(app()) }).toEqual({ making: false, ensure: false })
})

test("another's bundle is never replaced, and a number once given stays", async () => {
  const { launchers, app, host, bundles } = launcherWorld()
  const foreign = join(host.launchersDir, 'A B.app')
  mkdirSync(foreign, { recursive: true })
  const twins = [app('a', 'A/B'), app('b', 'A:B')]
  await Promise.all(twins.map((twin) => launchers.ensure(twin)))
  expect(bundles()).toEqual(['A B 2.app', 'A B 3.app', 'A B.app'])
  rmSync(foreign, { recursive: true })
  expect(twins.map((twin) => launchers.current(twin))).toEqual([true, true])
})

test('neither a damaged stamp nor a damaged key deletes anything, or keeps the other launchers', async () => {
  const { launchers, app, folder, bundles } = launcherWorld()
  await Promise.all([launchers.ensure(app('a')), launchers.ensure(app('b'))])
  writeFileSync(launchers.stampFile('app-a'), JSON.stringify({ ...launchers.stamp('app-a'), bundle: folder }))
  await expect(launchers.removeAll(['..'])).rejects.toThrow("is not an app's key")
  expect({ bundles: bundles(), launchers: launchers.keys() }).toEqual({ bundles: ['a.app'], launchers: [] })
})

test('a program that fails says why', async () => {
  const { run } = macHost({ executable: '/a', dataFolder: '/d', version: '1', bundleId: 'com.x', scheme: 's' })
  await expect(run('sh', ['-c', 'echo " no room " >&2; exit 1'])).rejects.toThrow(/^sh failed: no room$/)
  await expect(run('/no/such/tool', [])).rejects.toThrow(/^\/no\/such\/tool failed: .*ENOENT/)
})
