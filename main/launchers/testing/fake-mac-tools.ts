import { copyFileSync, mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import type { RunProgram } from '../mac-host'

/** Stands in for `sips`, `iconutil`, `codesign` and `lsregister`, and leaves files where they would. */
export class FakeMacTools {
  /** Each run so far: the program's name, then its arguments. */
  readonly runs: (readonly string[])[] = []
  /** Called while a program runs. It may wait, or throw for a program that fails; false leaves no file. */
  during: (program: string, args: readonly string[]) => unknown = () => {}

  readonly run: RunProgram = async (command, args) => {
    const program = basename(command)
    this.runs.push([program, ...args])
    await nextTurn()
    if ((await this.during(program, args)) === false) return
    const output = args.at(-1) ?? ''
    if (program === 'sips') copyFileSync(args[3] ?? '', output)
    if (program === 'iconutil') writeFileSync(output, readdirSync(args[2] ?? '').join('\n'))
    if (program === 'codesign') mkdirSync(join(output, 'Contents/_CodeSignature'))
  }
}
