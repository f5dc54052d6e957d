export const USBTMC_bInterfaceClass = 254;
export const USBTMC_bInterfaceSubClass = 3;

export const USBTMC_MSGID_DEV_DEP_MSG_OUT = 1;
/** Asks for a response, and begins it. */
export const USBTMC_MSGID_DEV_DEP_MSG_IN = 2;

export const USBTMC_STATUS_SUCCESS = 1;
export const USBTMC_STATUS_PENDING = 2;

export const USBTMC_REQUEST_INITIATE_ABORT_BULK_OUT = 1;
export const USBTMC_REQUEST_CHECK_ABORT_BULK_OUT_STATUS = 2;
export const USBTMC_REQUEST_INITIATE_ABORT_BULK_IN = 3;
export const USBTMC_REQUEST_CHECK_ABORT_BULK_IN_STATUS = 4;
export const USBTMC_REQUEST_GET_CAPABILITIES = 7;

/** Bytes before the data of every message. */
export const USBTMC_HEADER_SIZE = 12;

/** From the device, of its class, about the interface or an endpoint. */
export const CLASS_REQUEST_TO_INTERFACE = 0xa1;
export const CLASS_REQUEST_TO_ENDPOINT = 0xa2;

export const VENDOR_ADVANTEST = 0x1334;
export const VENDOR_AGILENT = 0x0957;

export const isUsbtmcInterface = ({ bInterfaceClass, bInterfaceSubClass }: { bInterfaceClass: number; bInterfaceSubClass: number }): boolean =>
    bInterfaceClass === USBTMC_bInterfaceClass && bInterfaceSubClass === USBTMC_bInterfaceSubClass;
