import type { ActionPorts } from './types'

export function capture(ports: ActionPorts, error: unknown, detail: Record<string, string>): void {
  try {
    ports.diagnostics.capture(error, { area: 'actions', detail })
  } catch {
    // The sink is where a failure would be told.
  }
}
