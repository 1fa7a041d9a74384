export interface Actor {
  readonly actor: 'user' | 'agent' | 'system'
  readonly user_id?: string
  readonly on_behalf_of?: string
}

export const actorStamp = (userId?: string | null): Actor => ({ actor: 'user', ...(userId && { user_id: userId }) })
