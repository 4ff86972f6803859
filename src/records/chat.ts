/** Who the hosted chat service takes this app for. */
export interface ChatUser {
  id: number
  uid?: string
  email?: string
  display_name?: string
  name?: string
  nickname?: string
  presence?: string
  created_at?: string
  modified_at?: string
}

/** How the service answers a list: `count` is the number of all that it has. */
export interface ChatList<Item> {
  data?: Item[] | null
  count?: number
}

export interface Conversation {
  id: number
  display_name: string
  last_message?: { text?: string | null; created_at?: string } | null
}

export interface ChatMessage {
  id?: number
  text?: string | null
  created_at: string
  created_by?: { uid?: string }
  attachments?: { thumbnail_url: string }[] | null
}
