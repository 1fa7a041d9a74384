import { answerOrStop, type Patience } from '@quendal/records-ui/import-runs/answer-or-stop'

/** The person gave up a service that was silent for a while. */
export class ServiceSilent extends Error {
  override readonly name = 'ServiceSilent'

  constructor() {
    super('The service did not answer.')
  }
}

/** The answer to a request, which may take long. After a while of silence, `patience.stop` gives it up. */
export async function ask<Data>(request: Promise<Data>, patience: Patience): Promise<Data> {
  const answer = await answerOrStop(
    request.then((data) => ({ ok: true, data }) as const),
    patience,
  )
  if (answer.ok) return answer.data
  throw new ServiceSilent()
}
