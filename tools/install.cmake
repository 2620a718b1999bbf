# `cmake --install` puts the programs and the files that they read into lib/ludo, and links to the programs into bin.
set(home lib/ludo)
foreach(program ludo ludo-server)
  if(TARGET ${program})
    install(TARGETS ${program} DESTINATION ${home})
    file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/links)
    file(CREATE_LINK ../${home}/${program} ${CMAKE_BINARY_DIR}/links/${program} SYMBOLIC)
    install(FILES ${CMAKE_BINARY_DIR}/links/${program} DESTINATION bin)
  endif()
endforeach()

# Removes installed content files that the project no longer has. Otherwise a city that was taken out of the content would stay published.
# Installing only the server keeps the files that only the game reads.
if(LUDO_SERVER_ONLY)
  set(others "^(pictures|sounds|fonts|database)/")
else()
  set(others "^fonts/.*licence$")
endif()
install(CODE "
  set(installed \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/${home}/assets\")
  file(GLOB_RECURSE files RELATIVE \"\${installed}\" \"\${installed}/*\")
  foreach(file IN LISTS files)
    if(NOT EXISTS \"${CMAKE_BINARY_DIR}/assets/\${file}\" AND NOT file MATCHES \"${others}\")
      message(STATUS \"Removing: \${installed}/\${file}\")
      file(REMOVE \"\${installed}/\${file}\")
    endif()
  endforeach()")

# Files that the programs read unchanged are installed from the sources, because the build folder has only links to them.
install(DIRECTORY assets DESTINATION ${home} REGEX "/assets/(pictures|sounds)$" EXCLUDE)
install(FILES ${CMAKE_BINARY_DIR}/assets/pictures.txt DESTINATION ${home}/assets)
if(TARGET ludo)
  foreach(made pictures sounds fonts database)
    install(DIRECTORY ${CMAKE_BINARY_DIR}/assets/${made} DESTINATION ${home}/assets)
  endforeach()
  foreach(package fonts-lemonada fonts-sil-andika)
    install(FILES /usr/share/doc/${package}/copyright DESTINATION ${home}/assets/fonts RENAME ${package}.licence)
  endforeach()
endif()
