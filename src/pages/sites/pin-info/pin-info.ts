/*
 * Holds the shape of the pin form's entries, their starting values and the step that turns them,
 * with the pin, into the record given back. Place and address come from the pin, all else from the
 * entries.
 */
import type { MapPin } from '../../../providers/map-state/map-pin';

/** What is typed about a pin. */
export interface PinEntries {
  locationName: string;
  pinTitle: string;
  pinDescription: string;
  pinWorkType: 'equipment' | 'info';
  pinWorkStatus: 'completed' | 'in progress' | 'on hold';
  equipment_make: string;
  equipment_model: string;
  equipment_serial: string;
  customer_name: string;
  customer_email: string;
}

/**
 * Makes a new object at each call, so that two forms never write into the same entries.
 */
export const emptyEntries = (): PinEntries => ({
  locationName: '',
  pinTitle: '',
  pinDescription: '',
  pinWorkType: 'equipment',
  pinWorkStatus: 'in progress',
  equipment_make: '',
  equipment_model: '',
  equipment_serial: '',
  customer_name: '',
  customer_email: '',
});

/** The form's result. A pin without a title is called by its system, else by its address. */
export function pinInfoRecord(entries: PinEntries, pin: MapPin) {
  const { address, address2, city, state, zip } = pin;
  const { equipment_make, equipment_model, equipment_serial, pinTitle } = entries;
  // `trim` only decides whether there is a title; a typed one keeps its blanks. With a title of
  // two blanks, no serial number and the model 'AB1', the record is called 'AB1'.
  const title = pinTitle.trim()
    ? pinTitle
    : equipment_serial || equipment_model || equipment_make || `${address} ${address2}, ${city}, ${state}, ${zip}`;
  return {
    title,
    description: entries.pinDescription,
    modelNum: equipment_model,
    serialNum: equipment_serial,
    equipMake: equipment_make,
    workType: entries.pinWorkType,
    workStatus: entries.pinWorkStatus,
    longitude: Number(pin.longitude),
    latitude: Number(pin.latitude),
    address1: address,
    address2,
    city,
    state,
    zip,
    custName: entries.customer_name,
    custEmail: entries.customer_email,
    locationName: entries.locationName,
  };
}
