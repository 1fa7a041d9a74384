import type { KeptWords } from '@quendal/agents-ui/kept-words/kept-words'
import { sharedContext } from '@quendal/kit/shared-context'
import { useState } from 'react'

/**
 * The kept texts of the boxes in one form. The form clears them itself, since it is often hidden with its boxes once it
 * was sent.
 */
export const FormWords = sharedContext<Set<KeptWords> | null>('quendal.applets.form-words', null)

/**
 * Give `boxes` to the form's `FormWords`. `forget` clears the kept texts, so that the form is empty when it shows
 * again.
 */
export function useFormWords() {
  const [form] = useState(() => {
    const boxes = new Set<KeptWords>()
    return {
      boxes,
      forget() {
        for (const words of boxes) words.write('')
      },
    }
  })
  return form
}
