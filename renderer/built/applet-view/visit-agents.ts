import type { AgentsClient } from '../applets/host/ports'

/** Where the person is, as an address that others can open. */
export type VisitAddress = () => string

/** Tells every run where it was started, so that its agent can lead the person back there. */
export function visitAgentsClient(agents: AgentsClient, visitAddress: VisitAddress): AgentsClient {
  const withAddress = (context?: Readonly<Record<string, unknown>>) => ({ page_url: visitAddress(), ...context })
  return {
    ...agents,
    run: (request) => agents.run({ ...request, context: withAddress(request.context) }),
    continue: (ref, turn) => agents.continue(ref, { ...turn, context: withAddress(turn.context) }),
  }
}
