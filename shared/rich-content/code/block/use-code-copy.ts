import { useCopyFlash } from '@quendal/design-system/copy-flash'
import { useClipboard } from '@quendal/kit/clipboard'
import { toast } from '@quendal/kit/notify'

const COPIED_MS = 2000

/** Copies code, says how it went, and shows it for a while. */
export function useCodeCopy() {
  const { copied, flash } = useCopyFlash(COPIED_MS)
  const { copyText } = useClipboard({ notify: (message, level) => void toast[level](message) })
  return {
    copied,
    copy: async (text: string): Promise<void> => {
      if (await copyText(text)) flash()
    },
  }
}
