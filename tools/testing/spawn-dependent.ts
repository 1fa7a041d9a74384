import { type SpawnOptions, spawn } from 'node:child_process'

/**
 * Starts a program that ends when this process does, however that ends, and not before: Ctrl+C does not reach it,
 * so that a display is still there while the programs on it quit.
 */
export const spawnDependent = (program: string, args: readonly string[], options: SpawnOptions) =>
  spawn('setpriv', ['--pdeathsig', 'TERM', program, ...args], { ...options, detached: true })
