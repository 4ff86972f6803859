/** In what container trips and delivery trips differ for those who manage them: screens, requests, and how actions name the trip. */
export const managedTrips = {
  CO: {
    detail: 'manager_container_detail',
    costs: 'container_trouble_manager',
    item: 'Manager_Item_Cont',
    action: 'Manager_Container_Action',
    id: 'COTOMasterID',
    record: 'ContainerItem',
    costPhotos: 'Container_TroubleFileList',
  },
  DI: {
    detail: 'manager_distribution_detail',
    costs: 'distribution_trouble_manager',
    item: 'Manager_Item_Distribution',
    action: 'Manager_Distribution_Action',
    id: 'DITOMasterID',
    record: 'DistributionItem',
    costPhotos: 'Distribution_TroubleFileList',
  },
} as const

export type ManagedKind = keyof typeof managedTrips
