import { execFile } from 'node:child_process'
import { homedir } from 'node:os'
import { join, resolve } from 'node:path'

/** Runs a system program, without a shell, and ends when it has. */
export type RunProgram = (command: string, args: readonly string[]) => Promise<void>

export interface LauncherHost {
  /** The application bundle that this copy runs from. */
  readonly realBundle: string
  readonly launchersDir: string
  /** Holds one folder for each app's key, with its stamp. */
  readonly dataRoot: string
  readonly version: string
  readonly bundleId: string
  readonly scheme: string
  readonly run: RunProgram
  /** Told whenever work on launchers has ended. */
  readonly onChanged?: () => void
}

export interface MacFacts extends Pick<LauncherHost, 'version' | 'bundleId' | 'scheme'> {
  /** `<bundle>.app/Contents/MacOS/<executable>` */
  readonly executable: string
  readonly dataFolder: string
  /** The value of `COMPANY_APP_LAUNCHERS_DIR`. */
  readonly launchersDir?: string | null
}

export function macHost({ executable, dataFolder, version, bundleId, scheme, launchersDir }: MacFacts): LauncherHost {
  return {
    realBundle: resolve(executable, '../../..'),
    launchersDir: resolve(launchersDir || join(homedir(), 'Applications/My Orvek Apps')),
    dataRoot: join(dataFolder, 'launchers'),
    version,
    bundleId,
    scheme,
    run: runProgram,
  }
}

const runProgram: RunProgram = (command, args) =>
  new Promise((done, fail) => {
    execFile(command, args, (error, _output, errorOutput) => {
      if (error) fail(new Error(`${command} failed: ${errorOutput.trim() || error.message}`))
      else done()
    })
  })
