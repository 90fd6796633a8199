import type { Routes } from '@/app/core/navigation/navigator';

/** Archives, metrics, devices, measurements, medicines, reports. */
export const healthPages = {
  '/health/home': () => import('@/app/modules/health/home/bindings/health_home_binding'),
  '/health/archive': () => import('@/app/modules/health/home/bindings/health_archive_binding'),
  '/health/add-member': () => import('@/app/modules/health/home/bindings/health_add_member_binding'),
  '/health/metric/detail': () => import('@/app/modules/health/home/bindings/health_metric_detail_binding'),
  '/health/metric/date-range': () =>
    import('@/app/modules/health/home/bindings/health_metric_date_range_binding'),
  '/health/warning-records': () =>
    import('@/app/modules/health/home/bindings/health_warning_records_binding'),
  '/health/share': () => import('@/app/modules/health/share/bindings/health_share_binding'),
  '/health/pulse-measurement': () =>
    import('@/app/modules/health/tools/pulse_measurement/bindings/health_pulse_measurement_binding'),
  '/health/big-data/measuring': () =>
    import('@/app/modules/health/tools/pulse_measurement/bindings/health_big_data_measuring_binding'),
  '/health/pulse-measurement/reports': () =>
    import('@/app/modules/health/tools/pulse_measurement/bindings/health_pulse_report_list_binding'),
  '/health/pulse-measurement/report': () =>
    import('@/app/modules/health/tools/pulse_measurement/bindings/health_pulse_report_binding'),
  '/health/my-devices': () => import('@/app/modules/health/tools/device/bindings/health_my_devices_binding'),
  '/health/device': () => import('@/app/modules/health/tools/device/bindings/health_device_binding'),
  '/health/device/products': () =>
    import('@/app/modules/health/tools/device/bindings/health_device_products_binding'),
  '/health/device/detail': () =>
    import('@/app/modules/health/tools/device/bindings/health_device_detail_binding'),
  '/health/device/ring-bind': () =>
    import('@/app/modules/health/tools/device/bindings/health_ring_bind_binding'),
  '/health/scan': () => import('@/app/modules/health/tools/scan/bindings/health_scan_binding'),
  '/pet-manager/scan': () => import('@/app/modules/health/tools/scan/bindings/pet_scan_binding'),
  '/health/scan/join': () => import('@/app/modules/health/tools/scan/bindings/health_scan_join_binding'),
  '/health/scan/cabin': () => import('@/app/modules/health/tools/scan/bindings/health_scan_cabin_binding'),
  '/health/scan/friend': () => import('@/app/modules/health/tools/scan/bindings/health_scan_friend_binding'),
  '/health/photo-verify': () =>
    import('@/app/modules/health/tools/photo_verify/bindings/health_photo_verify_binding'),
  '/health/self-exam': () => import('@/app/modules/health/tools/self_exam/bindings/health_self_exam_binding'),
  '/health/self-exam/capture': () =>
    import('@/app/modules/health/tools/self_exam/bindings/health_self_exam_capture_binding'),
  '/health/self-exam/records': () =>
    import('@/app/modules/health/tools/self_exam/bindings/health_self_exam_records_binding'),
  '/health/self-exam/detail': () =>
    import('@/app/modules/health/tools/self_exam/bindings/health_self_exam_detail_binding'),
  '/health/medication': () =>
    import('@/app/modules/health/tools/medication/bindings/health_medication_binding'),
  '/health/task': () => import('@/app/modules/health/tools/task/bindings/health_task_binding'),
  '/health/code': () => import('@/app/modules/health/tools/code/bindings/health_code_binding'),
  '/health/sign': () => import('@/app/modules/health/tools/sign/bindings/health_sign_binding'),
  '/health/sign/history': () =>
    import('@/app/modules/health/tools/sign/bindings/health_sign_history_binding'),
  '/health/assess': () => import('@/app/modules/health/tools/assess/bindings/health_assess_binding'),
  '/health/assess/history': () =>
    import('@/app/modules/health/tools/assess/bindings/health_assess_history_binding'),
  '/health/report': () => import('@/app/modules/health/tools/report/bindings/health_report_binding'),
  '/health/report/detail': () =>
    import('@/app/modules/health/tools/report/bindings/health_report_detail_binding'),
  '/health/report/upload': () =>
    import('@/app/modules/health/tools/report/bindings/health_report_upload_binding'),
  '/health/geofence': () => import('@/app/modules/health/tools/fence/bindings/health_geofence_binding'),
  '/health/western-check': () =>
    import('@/app/modules/health/tools/western_check/bindings/health_western_check_binding'),
  '/health/western-check/detail': () =>
    import('@/app/modules/health/tools/western_check/bindings/health_western_check_detail_binding'),
  '/health/reports': () =>
    import('@/app/modules/health/tools/individual_reports/bindings/individual_reports_binding'),
} satisfies Routes;
