/** A line that the host sends straight back. It passes below all messages, so that nothing but a freeze can stop it. */
export const PULSE = 'pulse'
