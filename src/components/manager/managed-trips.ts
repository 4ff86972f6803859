/**
 * How container trips (CO) and delivery trips (DI) differ for those who manage them. The status after `planned` is
 * running, the one after that completed.
 */
export const managedTrips = {
  CO: {
    detail: 'manager_container_detail',
    costs: 'container_trouble_manager',
    item: 'Manager_Item_Cont',
    action: 'Manager_Container_Action',
    id: 'COTOMasterID',
    record: 'ContainerItem',
    costPhotos: 'Container_TroubleFileList',
    papers: 'Manager_Container_PODFileList',
    photos: 'Container_MasterFileList',
    status: 'StatusOfCOTOMasterID',
    planned: 110,
  },
  DI: {
    detail: 'manager_distribution_detail',
    costs: 'distribution_trouble_manager',
    item: 'Manager_Item_Distribution',
    action: 'Manager_Distribution_Action',
    id: 'DITOMasterID',
    record: 'DistributionItem',
    costPhotos: 'Distribution_TroubleFileList',
    papers: 'Manager_Distribution_PODFileList',
    photos: 'Distribution_MasterFileList',
    status: 'StatusOfDITOMasterID',
    planned: 97,
  },
} as const

export type ManagedKind = keyof typeof managedTrips
