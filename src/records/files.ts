/** The server's record of a stored file. The action that attaches the file sends back all of these fields. */
export interface PODFile {
  /** Without extension. */
  FileName: string
  FileExt: string
  /** The stored file's address. */
  FilePath: string
  /** Where the phone was when the file was attached. */
  Lat?: number
  Lng?: number
  TypeOfPODID?: number
  /** The last piece of the address; set where the server has read a code from the picture. */
  ImgID?: string
}

/** A picture as the list of its record shows it. */
export interface StoredPhoto {
  ID?: number
  /** The picture's address. */
  AttachmentFile: string
}

/** A paper or a picture that the office has attached. */
export interface AttachedFile extends StoredPhoto {
  FileName: string
  OrderID?: number
  OrderCode?: string
}

/** An order of a trip with the papers attached to it. */
export interface OrderFiles {
  OrderID: number
  OrderCode: string
  /** Files are attached. */
  HasUpload?: boolean
  ListFile?: AttachedFile[]
}

/** The papers that each delivery point of an order asks for. */
export interface OrderPODConfig {
  OrderID: number
  OrderCode: string
  ListLocationTo: { LocationToName: string; LocationToAddress: string; ListOPSDIPOD: { TypeOfPODName: string }[] }[]
}
