import type { KeptWords } from '@quendal/agents-ui/kept-words/kept-words'
import { sharedContext } from '@quendal/kit/shared-context'
import { useState } from 'react'

/** The kept words of the boxes of one form. Many forms are out of sight once they were sent, and their boxes with them. */
export const FormWords = sharedContext<Set<KeptWords> | null>('quendal.applets.form-words', null)

/** `boxes` is for the form's `FormWords`. `forget` leaves nothing of them for the next time that the form is shown. */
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
