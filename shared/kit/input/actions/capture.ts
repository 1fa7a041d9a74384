import type { ActionPorts } from './types'

export function capture(ports: ActionPorts, error: unknown, detail: Record<string, string>): void {
  try {
    ports.diagnostics.capture(error, { area: 'actions', detail })
  } catch {
    // A failure would be told to the very port that has just failed.
  }
}
