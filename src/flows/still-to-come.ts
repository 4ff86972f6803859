import { loading } from '@/services/dialogs/toast'

/** A control whose task is not built yet says so. */
export const stillToCome = () => loading.show({ template: 'Chức năng này đang được xây dựng.' })
