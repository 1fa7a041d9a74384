import { messageOf } from '@quendal/kit/message-of'
import { fieldOf } from '@quendal/kit/unknown-value'
import mermaid from 'mermaid'
import type { EngineAnswer, EngineRequest } from './requests'

let configured = ''

/** These are arranged by the sides that their lines name. A layout that is asked for would take the place of that. */
const ARRANGED_BY_SIDES = /^\s*architecture\b/m

function configure({ source, config: asked }: EngineRequest): void {
  const { layout, ...others } = asked
  const config = ARRANGED_BY_SIDES.test(source) ? others : asked
  const key = JSON.stringify(config)
  if (key === configured) return
  mermaid.initialize(config)
  configured = key
}

/** The code of the text's type. That it is loaded says nothing of whether the text can be read. */
async function loadTypeOf({ source, config }: EngineRequest): Promise<void> {
  let type: string
  try {
    type = mermaid.detectType(source)
  } catch {
    // The parser says it better.
    return
  }
  await mermaid.preload({ types: [type], themes: [String(config.theme ?? 'default')] })
}

/** Parses or draws the text, and tells when it begins and what came of it. */
export async function answer(request: EngineRequest, tell: (answer: EngineAnswer) => void): Promise<void> {
  try {
    configure(request)
    await loadTypeOf(request)
    tell({ at: 'begun' })
    if (request.drawAs === undefined) {
      await mermaid.parse(request.source)
      tell({ at: 'parsed' })
    } else {
      const { svg } = await mermaid.render(request.drawAs, request.source)
      tell({ at: 'drawn', svg })
    }
  } catch (failure) {
    const code = fieldOf(failure, 'code')
    tell({ at: 'failed', message: messageOf(failure), ...(typeof code === 'string' && { code }) })
  }
}
