/** The number that an address dials, without what may follow it there; nothing for any other address. */
export const dialledBy = (address: string): string | undefined =>
  /^tel:([-+\d\s().*#]+)/i.exec(address.trim().replaceAll('%20', ' '))?.[1]?.trim()
