/** Numbers that the workshop back end stores in orders and compares; several names share a value. */
export const WorkshopConstants = {
  /** `current_step` of an order. With 7, 8, 12 and 13 the reception is over. */
  STEP_SHOW_HISTORY: 0,
  STEP_CHOOSE_STYLE: 1,
  STEP_CAR_DETAILS: 2,
  STEP_CHOOSE_ASSETS: 3,
  STEP_CHOOSE_PHOTOS: 4,
  STEP_DAMAGES: 5,
  STEP_CLIENT_SIGNATURE: 6,
  STEP_CHOOSE_SERVICES: 7,
  STEP_GENERATE_INVOICE: 8,
  STEP_PART_CAR_PAINT: 9,
  STEP_STRAIGHTENING_PAINTING: 10,
  STEP_SELECT_CLIENT: 11,
  STEP_AUTHORIZED: 12,
  STEP_FINALIZED: 13,
  STEP_FINISH: 50,
  STATE_ID_FINALIZED: 2,

  /** `status_id` of an order, by which the lists filter. */
  ORDER_STATUS_PENDING: 1,
  ORDER_STATUS_FINISHED: 2,
  ORDER_STATUS_HISTORY: 2,
  ORDER_STATUS_CANCELLED: 3,
  ORDER_STATUS_CANCELLED_BILL: 4,

  /** What the search for a plate found. */
  SEARCH_RESULT_NOT_FOUND: 0,
  SEARCH_RESULT_EXISTING_ORDER: 1,
  SEARCH_RESULT_EXISTING_VEHICLE: 2,

  /** Condition of a part of the vehicle. */
  REVIEW_SERVICE_ITEM_GOOD: 1,
  REVIEW_SERVICE_ITEM_REGULAR: 2,
  REVIEW_SERVICE_ITEM_BAD: 3,
  REVIEW_SERVICE_ITEM_DOES_NOT_HAVE: 4,

  /** State of a job and of a mechanic's part in it. */
  STATUS_PENDING: 1,
  STATUS_WORKING: 2,
  STATUS_FINALIZED: 3,
  STATUS_END: 3,

  /** What a closing screen changed, for the order below it; also whom the mechanic picker picks. */
  ACTION_PRODUCT: 0,
  ACTION_SERVICE_ITEM: 1,
  ACTION_PART_CAR: 2,
  ACTION_BRAND: 3,
  ACTION_MODEL: 4,
  ACTION_MECHANIC: 5,
  ACTION_CAR_DETAILS: 6,
  ACTION_STYLE: 7,

  /** `is_carwash` of a request. */
  IS_NOT_CARWASH: 0,
  IS_CARWASH: 1,

  SERVICE_TYPE_REPAIR: 1,
  SERVICE_TYPE_PAINT: 2,
  SERVICE_TYPE_REVIEW: 3,
  SERVICE_TYPE_CARWASH: 4,

  /** Rows of a full page in every list of the workshop. */
  ITEM_PER_PAGE: 30,
} as const;
