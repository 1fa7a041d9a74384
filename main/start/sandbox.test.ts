import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test, vi } from 'vitest'
import { appImageSandboxProblem, canMakeUserNamespace, sandboxProblem } from './sandbox'

const appImage = { system: 'linux', appImage: '/a.AppImage', userId: 1000 } as const

test.for([{ system: 'darwin' }, { appImage: '' }, { userId: 0 }] as const)('with %j nothing is probed', (facts) => {
  const probe = vi.fn(() => false)
  expect(appImageSandboxProblem({ ...appImage, ...facts, canMakeUserNamespace: probe })).toBeNull()
  expect(probe).not.toHaveBeenCalled()
})

test.for([
  ['lets us', 'test "$*" = "--user --map-root-user true"', true],
  ['refuses', 'exit 1', false],
  ['is missing', null, null],
] as const)('an AppImage copy where unshare %s', ([, script, answer]) => {
  const folder = temporaryFolder()
  if (script) writeFileSync(join(folder, 'unshare'), `#!/bin/sh\n${script}\n`, { mode: 0o755 })
  vi.stubEnv('PATH', folder)
  onTestFinished(() => void vi.unstubAllEnvs())
  expect(canMakeUserNamespace()).toBe(answer)
  const problem = appImageSandboxProblem({ ...appImage, canMakeUserNamespace })
  expect(problem).toEqual(answer ? null : expect.stringContaining('Install the .deb'))
})

test.each([
  ['no setting', {}, 'programs may not make user namespaces here'],
  ['its own limit', { 'user.max_user_namespaces': '0' }, 'echo user.max_user_namespaces=15000 | sudo tee'],
  ['AppArmor', { 'kernel.apparmor_restrict_unprivileged_userns': '1' }, 'apparmor_restrict_unprivileged_userns=0'],
] as const)('where %s forbids the sandbox, an installed copy says how to allow it', (_what, settings, words) => {
  const read = (setting: string) => new Map(Object.entries(settings)).get(setting) ?? ''
  const problem = (userId: number, allowed: boolean) =>
    sandboxProblem({ userId, canMakeUserNamespace: () => allowed }, read)
  expect(problem(1000, false)).toContain(words)
  expect([problem(1000, true), problem(0, false)]).toEqual([null, null])
})
