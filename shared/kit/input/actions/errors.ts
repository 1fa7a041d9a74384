/**
 * The errors with which a taken id is refused, for actions and for providers. Each carries the ids
 * as fields besides its message, so a catcher needn't parse the text. If both providers are the
 * same, one provider yielded the id twice, and the message says so.
 */
export class DuplicateActionError extends Error {
  override readonly name = 'DuplicateActionError'
  readonly providers: readonly [first: string, second: string]

  constructor(
    readonly actionId: string,
    first: string,
    second: string,
  ) {
    super(
      first === second
        ? `Action "${actionId}" is yielded twice by provider "${first}". Ids are unique; the second was refused.`
        : `Action "${actionId}" is registered by provider "${first}" and again by "${second}". Ids are unique; "${second}"'s copy was refused.`,
    )
    this.providers = [first, second]
  }
}

export class DuplicateProviderError extends Error {
  override readonly name = 'DuplicateProviderError'

  constructor(readonly providerId: string) {
    super(`Action provider "${providerId}" is already registered. Unregister it first; nothing was overwritten.`)
  }
}
