/** The sentences of an organization link. `current` is the working organization's name, when there is one. */
export interface OrganizationLinkMessages {
  /**
   * Without an account name the sentence asks the person to check which account is signed in.
   */
  notAMember(account: string | null): string
  malformed(raw: string): string
  switched(name: string, current: string | null): string
  offer(name: string, current: string | null): string
  offerAction(name: string): string
}

export const ORGANIZATION_LINK_MESSAGES: OrganizationLinkMessages = {
  notAMember: (account) =>
    'The link you followed is for an organization this account is not a member of, so nothing was opened and you ' +
    `were not moved. ${account ? `You are signed in as ${account}.` : 'Check which account you are signed in as.'} ` +
    'Sign in with the account the link was meant for, or ask whoever sent it to give this account access.',
  // An empty `raw`, as from "org=", leaves out the brackets and quotes instead of showing an empty
  // pair.
  malformed: (raw) =>
    `The link you followed names an organization we cannot read${raw ? ` ("${raw}")` : ''}, so nothing was ` +
    'switched and you were left where you were. Ask whoever sent it for the link again.',
  // The space before "Switch back" stands outside the condition, so exactly one separates the
  // sentences whether or not `current` is known.
  switched: (name, current) =>
    `You are now working in ${name} because the link you followed is filed under it.` +
    `${current ? ` You were working in ${current}.` : ''} ` +
    'Switch back any time with the organization switcher in the sidebar.',
  // With "Beta" and null it begins "The link you followed is for Beta. " and leaves out the clause
  // about the current organization.
  offer: (name, current) =>
    `The link you followed is for ${name}${current ? `, and you are working in ${current}` : ''}. ` +
    '"Switch organization when a link asks" is turned off in your settings, so nothing changed — ' +
    `switch to ${name} to open it.`,
  offerAction: (name) => `Switch to ${name}`,
}
