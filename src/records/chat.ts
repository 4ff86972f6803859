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
