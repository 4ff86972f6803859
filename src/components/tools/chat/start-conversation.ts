/*
 * Lets the user choose people in a popup and creates a chat conversation with them. The users and
 * the present conversations are loaded together before the popup opens. The users fill the popup,
 * while the conversations serve as the state to compare with, should an attempt to create one end
 * without an answer. The popup closes with the new conversation, which is also the result of the
 * function.
 */
import { reactive } from 'vue'
import type { ChatList, ChatUser, Conversation } from '@/records/chat'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import { write } from '@/services/api/write'
import { askChat } from '@/services/chat'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { addedTo } from '@/trips/made'
import NewConversationPopup from './new-conversation.popup.vue'

const { Users, Conversations } = apiService.url.Weavy

/**
 * A missing reply, a count of 0 and missing data all give an empty list, so callers need no check
 * for undefined.
 */
const loadList = async <Item>(path: string) => {
  const reply = await askChat<ChatList<Item>>(path)
  return (reply?.count && reply.data) || []
}

/**
 * A function and not a stored list, because it is needed twice: once before the popup, and afresh
 * when looking for a conversation that may have been created.
 */
const conversations = () => loadList<Conversation>(Conversations)

/**
 * Begins a conversation with the users that are chosen, which may be none. Undefined: the user closed the popup.
 */
export async function startConversation(): Promise<Conversation | undefined> {
  const found = await attempt(Promise.all([loadList<ChatUser>(Users), conversations()]))
  if (!found) return undefined
  const [users, before] = found
  // Gives undefined, so for the caller this is the same as a closed popup.
  if (!users.length) return void loading.show({ template: 'Không có dữ liệu' })
  const popupdata = reactive({ users, search: '', chosen: [] as number[] })
  const create = () => {
    // Filters the users instead of walking through the ticked IDs, so the members keep the order
    // of the list: ticking 13 and then 12 still sends 12, 13 if the list has them so.
    const chosen = users.filter(({ id }) => popupdata.chosen.includes(id))
    const members = chosen.map(({ id }) => id)
    return write<Conversation & ServerReply>(
      Conversations,
      { members },
      {
        by: askChat,
        once: {
          subject: 'new conversation',
          sent: members,
          // All users share one account there: a new conversation may be a colleague's. One with a single person has
          // his name.
          find: addedTo({
            // A conversation that was just created has no last message, so those already in use
            // are no candidates.
            load: async () => (await conversations()).filter(({ last_message }) => !last_message),
            before,
            sent: chosen,
            by: chosen.length === 1 ? ({ display_name }, user) => display_name === user.display_name : undefined,
            reply: ([conversation]) => conversation,
          }),
        },
      },
    )
  }
  // A failed creation becomes false, which keeps the popup and its ticks for another try.
  return (await dialogService.popup({
    title: 'New conversation',
    body: NewConversationPopup,
    popupdata,
    buttons: [{ text: 'Đóng' }, { text: 'Create', main: true, onTap: async () => (await create()) ?? false }],
  }).closed) as Conversation | undefined
}
