import { emojiEngineState, onEmojiEngineChange } from './emoji/emoji-engine'
import { isMathEngineReady, onMathEngineReady } from './math/math-engine'
import { rawHtmlEngine } from './raw-html/raw-html-engine'

/** Changes whenever a text may be drawn otherwise than before, since an engine has come or has failed. */
export const enginesKey = (): string =>
  `${isMathEngineReady() ? 'm' : '-'}${emojiEngineState().charAt(0)}${rawHtmlEngine.state.charAt(0)}`

export function onEnginesChange(listener: () => void): () => void {
  const removers = [onMathEngineReady(listener), onEmojiEngineChange(listener), rawHtmlEngine.onChange(listener)]
  return () => {
    for (const remove of removers) remove()
  }
}
