/** Answers as the whole does, save for these members. */
export const withChangedMembers = <Whole extends object>(whole: Whole, members: Partial<Whole>): Whole =>
  Object.assign(Object.create(whole), members)
