import { loadWithRecovery } from '@quendal/kit/chunk-loading'

/** A person waits for the file, so nobody waits for the network. The next try loads the part anew. */
export const loadPart = <Part>(load: () => Promise<Part>): Promise<Part> =>
  loadWithRecovery(load, {
    offline() {
      throw new Error('The part that writes this file needs the internet once. Connect, and try again.')
    },
  })
