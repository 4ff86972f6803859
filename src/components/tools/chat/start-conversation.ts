import { reactive } from 'vue'
import type { ChatList, ChatUser, Conversation } from '@/records/chat'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import { write } from '@/services/api/write'
import { askChat } from '@/services/chat'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import NewConversationPopup from './new-conversation.popup.vue'

const { Users, Conversations } = apiService.url.Weavy

const loadList = async <Item>(path: string) => {
  const reply = await askChat<ChatList<Item>>(path)
  return (reply?.count && reply.data) || []
}

/**
 * Begins a conversation with the users that are chosen, which may be none. `known` are the existing conversations.
 * Undefined: the user closed the popup.
 */
export async function startConversation(known: Conversation[]): Promise<Conversation | undefined> {
  const users = await attempt(loadList<ChatUser>(Users))
  if (!users) return undefined
  if (!users.length) return void loading.show({ template: 'Không có dữ liệu' })
  const popupdata = reactive({ users, search: '', chosen: [] as number[] })
  const create = () => {
    const members = users.map(({ id }) => id).filter(id => popupdata.chosen.includes(id))
    return write<Conversation & ServerReply>(
      Conversations,
      { members },
      {
        by: askChat,
        once: {
          subject: 'new conversation',
          sent: members,
          // The conversation made by a lost post is one that was not known before, and has no messages yet.
          async find() {
            const now = await attempt(loadList<Conversation>(Conversations))
            const isNew = ({ id, last_message }: Conversation) => !last_message && !known.some(old => old.id === id)
            return now && (now.find(isNew) ?? null)
          },
        },
      },
    )
  }
  return (await dialogService.popup({
    title: 'New conversation',
    body: NewConversationPopup,
    popupdata,
    buttons: [{ text: 'Đóng' }, { text: 'Create', main: true, onTap: async () => (await create()) ?? false }],
  }).closed) as Conversation | undefined
}
