import type { EngineAnswer, NumberedAnswer, NumberedRequest } from './requests'

// This file imports no code, except lazily. Whatever it shared with the library's parts would be built into it, and they
// would import it from here. WebKit then runs the file a second time, and each request is answered twice.
self.addEventListener('message', ({ data: { id, request } }: MessageEvent<NumberedRequest>) => {
  const tell = (answer: EngineAnswer) => self.postMessage({ id, answer } satisfies NumberedAnswer)
  import('./answers').then(
    ({ answer }) => answer(request, tell),
    (failure: Error) => tell({ at: 'failed', message: failure.message }),
  )
})
