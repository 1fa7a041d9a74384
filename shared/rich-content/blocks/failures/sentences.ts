const SENTENCES = {
  unknown_type: (label: string) => `Couldn't display this ${label}`,
  no_component: (label: string) => `Couldn't display this ${label} here`,
  render_throw: (label: string) => `Couldn't display this ${label}`,
  load_timeout: (label: string) => `This ${label} didn't load`,
  raw_leak: (label: string) => `Couldn't display this ${label}`,
  unreadable_value: (label: string) => `Couldn't read this ${label}`,
}

export type BlockFailureReason = keyof typeof SENTENCES

/** What people read in the place of a block, by the label of its type. */
export const blockFailureSentence = (reason: BlockFailureReason, label: string): string =>
  SENTENCES[reason](label.trim().toLowerCase() || 'block')
