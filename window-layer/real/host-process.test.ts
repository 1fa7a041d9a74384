import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { ProcessEnd } from '../port'
import { launchHost } from './host-process'

/** A computer whose programs are these scripts, and what of them stands on its screen. */
function computer(scripts: Readonly<Record<string, string>>) {
  const folder = temporaryFolder()
  for (const tool of ['sed', 'fmt']) symlinkSync(`/usr/bin/${tool}`, join(folder, tool))
  for (const [name, script] of Object.entries(scripts)) {
    writeFileSync(join(folder, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 })
  }
  const shown = join(folder, 'shown')
  return {
    env: { PATH: folder, DISPLAY: ':0', SHOWN: shown },
    shown: () => (existsSync(shown) ? readFileSync(shown, 'utf8') : ''),
  }
}

const WRITE = `printf '%s\\n' "$@" >"$SHOWN.new"; /bin/mv "$SHOWN.new" "$SHOWN"`
const FORBIDDEN = 'This computer doesn’t let it.'

function launch(env: NodeJS.ProcessEnv, noPages: string | null = null): Promise<ProcessEnd> {
  const process = launchHost({
    name: 'My Orvek',
    hostFolder: '/',
    icon: '',
    env,
    report: () => {},
    startWatch: { seen: () => {} },
    whyNoPages: () => noPages,
  })
  return new Promise((ended) => process.listen({ line: () => {}, ended }))
}

test.each([
  ['can’t start for want of a package', 'exit 1', null, 'abnormal-exit', 'these system packages: sudo apt-get'],
  ['can’t protect pages, before it has said a word', 'kill -TRAP $$', FORBIDDEN, 'launch-failed', FORBIDDEN],
  ['can’t protect pages, after it', 'echo >&3; kill -TRAP $$', FORBIDDEN, 'launch-failed', FORBIDDEN],
  ['crashed in the middle of its work', 'echo >&3; kill -TRAP $$', null, 'crashed', ''],
])('a window process that %s', async (_what, gjs, noPages, reason, told) => {
  const { env, shown } = computer({ gjs, zenity: WRITE })
  expect((await launch(env, noPages)).reason).toBe(reason)
  if (told) await expect.poll(shown).toMatch(/--title=My Orvek can’t start\n/)
  expect(shown()).toContain(told)
})

test('a window process works where nobody can have saved a library', async () => {
  const { env, shown } = computer({ gjs: 'pwd >"$SHOWN"' })
  await launch({ ...env, HOME: '/usr' })
  expect(shown()).toBe('/\n')
})

test('the oldest message box gets short lines, and only signs that it has', async () => {
  const { env, shown } = computer({ gjs: 'exit 1', xmessage: WRITE })
  await launch(env)
  await expect.poll(shown).toMatch(/^-center\nMy Orvek can't start\n\nIts windows need .{20,60}\n/)
})

/** The kernel has it wait as for the disk, until it has heard this many lines. */
const WAITING = `
  #include <unistd.h>
  int main(void) {
    if (vfork() != 0) return 0;
    write(3, "\\n", 1);
    for (char heard, lines = 0; lines < 20 && read(3, &heard, 1) == 1;) lines += heard == '\\n';
    _exit(0);
  }`

test('a window process that waits for the disk is not taken for a frozen one, with which all typed words would go', async () => {
  const { env } = computer({})
  execFileSync('gcc', ['-x', 'c', '-w', '-', '-o', join(env.PATH, 'gjs')], { input: WAITING })
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  let end: ProcessEnd | undefined
  void launch(env).then((how) => {
    end = how
  })
  const feelPulse = () => {
    vi.advanceTimersByTime(5000)
    return end?.reason
  }
  await expect.poll(feelPulse).toBe('clean-exit')
})
